using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Game.City;

/// <summary>Shows only that stretch of a long race track which lies near the camera.</summary>
public class HorseRaceLineCull : Behaviour
{
    private const string Sky = "saima_sky";

    // Along the track, seen from the camera.
    private const float Behind = 500, Ahead = 150;

    public Transform? collectRoot;

    /// <summary>By their depth along the track. What is never hidden has left an empty place.</summary>
    public List<Renderer?> meshRenderers = [];
    public List<float> meshRendererZList = [];
    public Camera? UI3DCamera;

    /// <summary>For those who put the track together. One that was stored without its list collects it when it starts.</summary>
    public void CollectMeshRenderers()
    {
        if (!collectRoot)
            return;
        var found = collectRoot.GameObject.GetComponentsInChildren<MeshRenderer>(true);
        var depths = Array.ConvertAll(found, r => collectRoot.InverseTransformPoint(r.Transform.Position).z);
        Array.Sort(depths, found);
        meshRendererZList = [.. depths];
        meshRenderers = [.. Array.ConvertAll(found, r => r.Name.Contains(Sky, StringComparison.Ordinal) ? null : (Renderer?)r)];
    }

    protected override void Start()
    {
        UI3DCamera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.UI3DCamera);
        if (meshRenderers.Count == 0)
            CollectMeshRenderers();
        foreach (var renderer in meshRenderers)
        {
            if (renderer)
                renderer.enabled = false;
        }
        ShowNear();
    }

    protected override void FixedUpdate() => ShowNear();

    private void ShowNear()
    {
        if (!collectRoot || !UI3DCamera)
            return;
        var depth = collectRoot.InverseTransformPoint(UI3DCamera.Transform.Position).z;
        for (var i = 0; i < meshRenderers.Count && meshRendererZList[i] < depth + Ahead; i++)
        {
            var isShown = meshRendererZList[i] >= depth - Behind;
            if (meshRenderers[i] is { IsDestroyed: false } renderer && renderer.enabled != isShown)
                renderer.enabled = isShown;
        }
    }
}
