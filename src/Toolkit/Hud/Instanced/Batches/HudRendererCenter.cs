using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Hud;

/// <summary>All batches of labels. A <see cref="HudRun"/> in the scene drives them.</summary>
public static class HudRendererCenter
{
    private static readonly Dictionary<(int Material, int Mesh, int Mapping), HudRendererBatch> renderCollector = [];
    private static readonly HashSet<string> told = [];

    /// <summary>In real time. Where the labels alone need more characters than there can be, it is no use to try in each frame.</summary>
    private static double nextLetters;

    static HudRendererCenter() => GameSession.Ended += Destory;

    /// <summary>From the world to what the main camera shows; the identity without one.</summary>
    public static Matrix4x4 cameravp => Camera.Main is { } camera ? camera.CullingMatrix : Matrix4x4.Identity;

    public static Vector3 forward => Camera.Main is { } camera ? camera.Transform.Forward : Vector3.Forward;

    /// <param name="fontAsset">Whoever comes first decides if the batch can show texts.</param>
    /// <returns>null without a material or a mesh</returns>
    public static HudRendererBatch? GetRendererBatch(Material? material, Mesh? mesh, AtlasMapping? atlasMapping, FontAsset? fontAsset)
    {
        if (!material || !mesh)
            return null;
        var key = (material.InstanceId, mesh.InstanceId, atlasMapping ? atlasMapping.InstanceId : 0);
        if (!renderCollector.TryGetValue(key, out var batch))
            renderCollector.Add(key, batch = new HudRendererBatch(material, mesh, atlasMapping, fontAsset));
        return batch;
    }

    /// <summary>Logs a fault of the content once, not for each of the thousand labels that have it.</summary>
    internal static void Tell(string fault)
    {
        if (told.Add(fault))
            EngineLog.Error(fault);
    }

    public static void Update()
    {
        if (FontAsset.IsFull && Time.RealTime >= nextLetters)
            RenewLetters();
        foreach (var batch in renderCollector.Values)
            batch.OnUpdate();
    }

    public static void LateUpdate()
    {
        foreach (var batch in renderCollector.Values)
            batch.OnLateUpdate();
    }

    /// <summary>Characters of labels that have gone make room for those of new ones.</summary>
    private static void RenewLetters()
    {
        const double patience = 30;
        nextLetters = Time.RealTime + patience;
        FontAsset.ForgetCharacters();
        foreach (var batch in renderCollector.Values)
            batch.CollectAnew();
    }

    public static void Destory()
    {
        foreach (var batch in renderCollector.Values)
            batch.OnDestroy();
        renderCollector.Clear();
        told.Clear();
        nextLetters = 0;
        FontAsset.ForgetCharacters();
    }
}
