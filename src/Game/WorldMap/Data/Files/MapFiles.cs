using System;
using System.IO;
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
        ResourceMgr.GetInstance().LoadTextAsset(path, file =>
        {
            ResourceMgr.GetInstance().UnloadSoon(file);
            done(Read(path, file, read));
        }, 2);

    /// <summary>Reads what is about to be changed and written again, at once.</summary>
    /// <returns>null when there is no such file.</returns>
    /// <exception cref="InvalidDataException">It is damaged, and must not be replaced by what is left of it.</exception>
    internal static T? ReadStored<T>(string file, Action<byte[], T> read) where T : class, new()
    {
        if (!File.Exists(file))
            return null;
        var record = new T();
        try
        {
            read(File.ReadAllBytes(file), record);
        }
        catch (ArgumentException e)
        {
            throw new InvalidDataException($"{file} is damaged and can't be changed: {e.Message}", e);
        }
        return record;
    }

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
