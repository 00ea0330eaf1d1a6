using System;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;

namespace Brimhold.Game.WorldMap;

/// <summary>Where the authoring operations write a map's files, and how the client gets them back.</summary>
[HiddenFromScripts]
public static class MapFiles
{
    /// <summary>The folder of the game's assets. What is written stands below it in "/Res"; tools may choose another.</summary>
    public static string AssetFolder { get; set; } = Folders.ApplicationData;

    /// <summary>Reads a file in a later frame.</summary>
    /// <param name="done">Gets null when the file is missing or damaged, which is logged here. See <see cref="ResourceMgr.Clear"/> for when it never comes.</param>
    internal static void Load<T>(string path, Action<byte[], T> read, Action<T?> done) where T : class, new() =>
        ResourceMgr.GetInstance().LoadTextAsset(path, file => done(Read(path, file, read)), 2);

    /// <returns>null when the file is missing or damaged, which is logged here.</returns>
    internal static T? Read<T>(string path, TextAsset? file, Action<byte[], T> read) where T : class, new()
    {
        if (file == null)
        {
            EngineLog.Warn($"The map file {path} is missing");
            return null;
        }
        try
        {
            var record = new T();
            read(file.Bytes, record);
            return record;
        }
        catch (ArgumentException e)
        {
            EngineLog.Error($"The map file {path} is damaged: {e.Message}");
            return null;
        }
    }
}
