using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Formats;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Writes and reads all files of the maps. A file is replaced as a whole or stays as it was. Reading takes a new record and the bytes
/// of one whole file; a damaged one fails, and the record is then useless.
/// </summary>
[HiddenFromScripts] // it writes wherever it is told
public partial class SerializeClass
{
    private static SerializeClass? _SerializeClass;

    private readonly SerializeTool aDT = new();

    public static SerializeClass GetInstance() => _SerializeClass ??= new SerializeClass();

    private void Save<T>(string fileName, T aValue, Action<MapArchive, T> fields, bool shortCounts = false)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(fileName))!);
        WholeFile.Write(fileName, file => fields(new MapArchive(aDT, file, shortCounts), aValue));
    }

    private void Read<T>(byte[] buf, T aValue, Action<MapArchive, T> fields, bool shortCounts = false) =>
        fields(new MapArchive(aDT, buf, shortCounts), aValue);
}
