using System;
using System.Linq;
using System.Reflection;
using Brimhold.Game.WorldMap;
using OpenScripts.GameApp.LODMap.Tools;

namespace Brimhold.Game.Tests.WorldMap;

/// <summary>What the world map keeps for its whole process.</summary>
internal static class MapSingletons
{
    private static readonly Action[] releases = [.. typeof(SceneMgr).Assembly.GetTypes()
        .Select(type => type.BaseType)
        .Where(parent => parent is { IsGenericType: true } && parent.GetGenericTypeDefinition() == typeof(Singleton<>))
        .Select(parent => parent!.GetMethod("Release")!.CreateDelegate<Action>())];

    /// <summary>Whoever asks next gets new ones.</summary>
    public static void Forget() => Array.ForEach(releases, release => release());
}
