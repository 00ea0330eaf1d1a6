/*
 * Cuts two kinds of graphics below an object to a rectangle, each in its own way. Effects get the
 * rectangle's world corners through a property block, renewed every frame in LateUpdate, while
 * canvas renderers are registered once with the object's mask. Both lists are filled on waking and
 * again when an effect in them turns out to be destroyed.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Lets the effects below its object show only within a rectangle of the interface, as a list does with its rows.</summary>
public class ClipHelper : Behaviour
{
    private static readonly MaterialBlock materialPropertyBlock = new();
    private static readonly int clipRect = Shader.PropertyId("_ClipRect");
    private static readonly int uiClip = Shader.PropertyId("_UIClip");

    /// <summary>The object's own unless set.</summary>
    public RectTransform? rectTransform;

    private readonly List<Renderer> renderers = [];
    private readonly List<CanvasRenderer> canvasRenderers = [];
    private readonly Vector3[] corners = new Vector3[4];
    private RectMask? rectMask;

    public void DoClip()
    {
        if (!rectTransform)
            return;
        rectTransform.GetWorldCorners(corners);
        // Opposite corners 0 and 2 give x and y of both ends, so the area fits a rectangle that
        // isn't rotated.
        var area = new Vector4(corners[0].x, corners[0].y, corners[2].x, corners[2].y);
        foreach (var renderer in renderers)
        {
            if (!renderer)
            {
                // Gathering refills the list being walked, so the loop must end here; the clipping
                // goes on with the next call.
                Gather();
                return;
            }
            if (!renderer.enabled)
                continue;
            // The one block serves all renderers, so each renderer's own values are read into it
            // before the two are set.
            renderer.GetBlock(materialPropertyBlock);
            materialPropertyBlock.SetVector(clipRect, area);
            materialPropertyBlock.SetFloat(uiClip, 1);
            renderer.SetBlock(materialPropertyBlock);
            renderer.SharedMaterial?.EnableKeyword("UNITY_UI_CLIP_RECT");
        }
    }

    protected override void Awake() => Gather();

    protected override void LateUpdate() => DoClip();

    protected override void OnDestroy() => ReleaseCanvasRenderers();

    private void Gather()
    {
        // Must come first, while the old mask and the old list still belong together.
        ReleaseCanvasRenderers();
        if (!rectTransform)
            rectTransform = Transform as RectTransform;
        rectMask = GetComponent<RectMask>();
        GameObject.GetComponentsInChildren(true, renderers);
        GameObject.GetComponentsInChildren(true, canvasRenderers);
        // The mask itself tells them of every change.
        foreach (var renderer in canvasRenderers)
            rectMask?.Add(renderer);
    }

    private void ReleaseCanvasRenderers()
    {
        if (!rectMask)
            return;
        foreach (var renderer in canvasRenderers)
            rectMask.Remove(renderer);
    }
}
