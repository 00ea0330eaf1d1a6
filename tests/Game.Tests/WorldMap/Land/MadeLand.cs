using System;
using System.IO;
using Brimhold.Lands;

namespace Brimhold.Game.Tests.WorldMap;

/// <summary>The land and the files that are packed from it, made once for all tests of a class.</summary>
public sealed class MadeLand : IDisposable
{
    public MadeLand() => Brimhold.Lands.Program.Write(Land, Folder);

    public Land Land { get; } = Land.Make();

    public string Folder { get; } = Directory.CreateTempSubdirectory("brimhold-land-").FullName;

    public byte[] Read(string file) => File.ReadAllBytes(Directory.GetFiles(Folder, file, SearchOption.AllDirectories)[0]);

    public void Dispose() => Directory.Delete(Folder, true);
}
