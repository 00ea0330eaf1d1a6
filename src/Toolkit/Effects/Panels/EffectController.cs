using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.UI;

namespace Brimhold.Toolkit.Effects;

/// <summary>
/// Makes an effect part of the panel that it lies on: it is cut where lists and masks end, fades with the panel and can be played anew.
/// </summary>
public class EffectController : Behaviour
{
    private const float Endless = 2147483648;

    /// <summary>How often an unchanged alpha is written again, for renderers that were made meanwhile.</summary>
    private const int Repeats = 5;

    private static readonly int clipRect = Shader.PropertyId("_ClipRect"), uiClip = Shader.PropertyId("_UIClip");
    private static readonly int stencil = Shader.PropertyId("_Stencil"), stencilComp = Shader.PropertyId("_StencilComp");
    private static readonly Vector3[] corners = new Vector3[4];

    [Stored] private bool isAutoRecycle, isClip, isClipByStencil, isStartClip, isAutoFade;

    private readonly List<Renderer> renderers = [];
    private readonly List<RectTransform> edges = [];
    private Vector4 clipArea;
    private Transform? clippedIn;
    private bool isCutByLists, isShownAgain;

    /// <summary>The mask that cuts it, and what its materials said before.</summary>
    private CustomUIMask? cutBy;
    private readonly List<(Material Material, int Stencil, int Compare)> uncut = [];
    private CanvasGroup? canvasGroup;
    private float initAlpha = 1;
    private float changeAlpha = 1;
    private int _tmpCount;

    /// <summary>A note for scripts.</summary>
    public bool IsAutoRecycle { get => isAutoRecycle; set => isAutoRecycle = value; }

    /// <summary>Whether it is cut by the lists around it, from its start on each panel.</summary>
    public bool IsClip { get => isClip; set => isClip = value; }

    /// <summary>Whether it is cut by the shape of a mask above it, from its start on each panel.</summary>
    public bool IsClipByStencil { get => isClipByStencil; set => isClipByStencil = value; }

    /// <summary>Whether the two above count at all.</summary>
    public bool IsStartClip { get => isStartClip; set => isStartClip = value; }

    /// <summary>Whether it fades with the group that it lies in.</summary>
    public bool IsAutoFade { get => isAutoFade; set => isAutoFade = value; }

    /// <returns>The component on the object, or else on the nearest one above it that has it.</returns>
    public static T? FindInParents<T>(GameObject? go) where T : class => go ? go.GetComponentInParent<T>(true) : null;

    /// <summary>Cuts it at the edges of the whole interface, or of all lists that it lies in, also when these move or change their size.</summary>
    public void DoClip(bool bIsFullClip)
    {
        if (bIsFullClip)
        {
            if (!UIRoot.HasInstance() || UIRoot.Instance.Transform is not RectTransform root)
                return;
            edges.Clear();
            edges.Add(root);
            isCutByLists = false;
        }
        else
        {
            edges.Clear();
            foreach (var list in GetComponentsInParent<ScrollView>(true))
                edges.Add((RectTransform)list.Transform);
            isCutByLists = true;
        }
        clipArea = AreaWithinEdges();
        foreach (var material in OwnMaterials())
        {
            material.SetVector(clipRect, clipArea);
            material.SetFloat(uiClip, 1);
            material.EnableKeyword("UNITY_UI_CLIP_RECT");
        }
    }

    public void ResetClip()
    {
        edges.Clear();
        isCutByLists = false;
        foreach (var material in OwnMaterials())
            material.DisableKeyword("UNITY_UI_CLIP_RECT");
    }

    /// <summary>Lets it show only where the mask above it does. Without one that has a picture, nothing changes.</summary>
    public void DoClipByStencil()
    {
        if (FindInParents<CustomUIMask>(GameObject) is not { } mask || mask.GetComponent<Image>() is null)
            return;
        isCutByLists = false;
        ReleaseMask();
        cutBy = mask;
        foreach (var material in OwnMaterials())
        {
            uncut.Add((material, material.GetInt(stencil), material.GetInt(stencilComp)));
            material.SetInt(stencil, 1);
            material.SetInt(stencilComp, (int)CompareFunction.Equal);
            material.DisableKeyword("UNITY_UI_CLIP_RECT");
        }
    }

    public void ResetClipStencil()
    {
        ForgetMask();
        foreach (var material in OwnMaterials())
        {
            material.SetInt(stencil, 0);
            material.SetInt(stencilComp, (int)CompareFunction.Always);
        }
    }

    /// <summary>For scripts, which call it when the effect has come. There is nothing to do.</summary>
    public void LoadedComplete()
    {
    }

    /// <summary>Forgets the group that it fades with. The next one is found by itself.</summary>
    public void Recycle() => canvasGroup = null;

    public void GetCanvasGroup()
    {
        if (canvasGroup || !Transform.Parent)
            return;
        canvasGroup = FindInParents<CanvasGroup>(Transform.Parent.GameObject);
        if (canvasGroup)
            initAlpha = canvasGroup.Alpha;
    }

    public void PlayEffect(bool includeChildren)
    {
        if (includeChildren)
            PlayAll();
        else
            PlaySelf();
    }

    public void PlayAll() => EffectReplay.Below(GameObject, true);

    public void PlaySelf()
    {
        if (GetComponent<ParticleSystem>() is { } system)
            EffectReplay.Begin(system);
        if (GetComponent<ClipPlayer>() is { } player)
            player.Play();
        if (GetComponent<Animator>() is { } animator)
            EffectReplay.Begin(animator);
    }

    public void EnableSelfAll(bool enable)
    {
        if (GetComponent<ParticleSystem>() is { } system)
        {
            if (enable)
                system.Play();
            else
                system.Stop();
        }
        if (GetComponent<Animator>() is { } animator)
            animator.enabled = enable;
        if (GetComponent<ClipPlayer>() is { } player)
            player.enabled = enable;
    }

    public void EnableChildrenAll(bool enable)
    {
        for (var i = Transform.ChildCount - 1; i >= 0; i--)
            Transform.GetChild(i).GameObject.SetActive(enable);
    }

    protected override void Start()
    {
        StartClip();
        GetCanvasGroup();
    }

    // From the pool it comes onto another panel, alone or with all that it lies on.
    protected override void OnDisable()
    {
        Recycle();
        isShownAgain = true;
    }

    protected override void LateUpdate()
    {
        if (!ReferenceEquals(clippedIn, Transform.Parent))
            StartClip();
        else if (isShownAgain)
            CutAnew();
        isShownAgain = false;
        FollowEdges();
        if (!isAutoFade)
            return;
        GetCanvasGroup();
        if (!canvasGroup)
            return;
        var alpha = canvasGroup.Alpha;
        if (alpha != changeAlpha)
            _tmpCount = 0;
        else if (_tmpCount < Repeats)
            _tmpCount++;
        else
            return;
        Gather();
        foreach (var renderer in renderers)
        {
            if (renderer && renderer.SharedMaterial is { IsDestroyed: false } material && material.HasProperty("_AlphaFade"))
                MaterialParamKit.SetObjectFloatParam(renderer, "_AlphaFade", alpha, true);
        }
        changeAlpha = alpha;
    }

    private void StartClip()
    {
        clippedIn = Transform.Parent;
        CutAnew();
        if (!isStartClip)
            return;
        if (isClip)
            DoClip(false);
        else
            ResetClip();
        if (isClipByStencil)
            DoClipByStencil();
    }

    /// <summary>What a script has cut stays cut, but by what it lies in now.</summary>
    private void CutAnew()
    {
        // A mask ends the cut by lists, so where there are both, these came after it.
        var byLists = isCutByLists;
        if (LeavesMask())
            DoClipByStencil();
        if (byLists)
            DoClip(false);
    }

    /// <summary>On another panel it lets go of the mask that has cut it.</summary>
    private bool LeavesMask()
    {
        if (cutBy is null || ReferenceEquals(cutBy, FindInParents<CustomUIMask>(GameObject)))
            return false;
        ReleaseMask();
        return true;
    }

    private void ReleaseMask()
    {
        foreach (var (material, reference, compare) in uncut)
        {
            if (!material)
                continue;
            material.SetInt(stencil, reference);
            material.SetInt(stencilComp, compare);
        }
        ForgetMask();
    }

    private void ForgetMask()
    {
        cutBy = null;
        uncut.Clear();
    }

    private Vector4 AreaWithinEdges()
    {
        var area = new Vector4(-Endless, -Endless, Endless, Endless);
        foreach (var edge in edges)
        {
            if (!edge)
                continue;
            edge.GetWorldCorners(corners);
            area.x = Math.Max(area.x, corners[0].x);
            area.y = Math.Max(area.y, corners[0].y);
            area.z = Math.Min(area.z, corners[2].x);
            area.w = Math.Min(area.w, corners[2].y);
        }
        return area;
    }

    /// <summary>A list slides in with its panel and lies elsewhere in a window of another size.</summary>
    private void FollowEdges()
    {
        if (edges.Count == 0 || AreaWithinEdges() is var area && area.Equals(clipArea))
            return;
        clipArea = area;
        foreach (var material in OwnMaterials())
            material.SetVector(clipRect, area);
    }

    private void Gather()
    {
        if (renderers.Count == 0)
            GameObject.GetComponentsInChildren(true, renderers);
    }

    private IEnumerable<Material> OwnMaterials()
    {
        Gather();
        foreach (var renderer in renderers)
        {
            if (renderer && renderer.Material is { } material)
                yield return material;
        }
    }
}
