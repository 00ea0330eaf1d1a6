using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Toolkit.Ui;

/// <summary>Dresses up a model that the interface shows: places for marks on it, colours, light and an idle animal.</summary>
public class UIEquipmentPreview : Behaviour
{
    private const float IdleSeconds = 4;

    private static readonly int randomParameter = Animator.HashOf("random");

    /// <summary>How many places and parts of the model are known. Counts once the component is created.</summary>
    public int PointCount = 4;
    public int RenderCount = 2;

    [NotStored] public Transform?[] PointTargets = [];
    [NotStored] public Renderer?[] RenderTargets = [];

    private readonly List<Vector2> m_vConvertPoints = [];
    private Animator? m_pEquipAnim;

    /// <summary>Finds the places Point1, Point2 and so on of the model, and its parts.</summary>
    public void Bind(GameObject model)
    {
        for (var i = 0; i < PointTargets.Length; i++)
            PointTargets[i] = model.Transform.Find($"Point{i + 1}");
        var renderers = model.GetComponentsInChildren<Renderer>(true);
        for (var i = 0; i < RenderTargets.Length; i++)
            RenderTargets[i] = i < renderers.Length ? renderers[i] : null;
    }

    public void UnBind()
    {
        OnClear();
        m_pEquipAnim = null;
        CancelCalls(nameof(SetRandomValue));
    }

    public void OnClear()
    {
        Array.Clear(PointTargets);
        Array.Clear(RenderTargets);
    }

    /// <summary>Where the places that the model has are seen, in the rectangle's own space. The next call fills the same list anew.</summary>
    public List<Vector2> GetConvertPoint(RectTransform rt, E_Camera_Def camera)
    {
        m_vConvertPoints.Clear();
        foreach (var point in PointTargets)
        {
            if (point)
                m_vConvertPoints.Add(UIPlaces.FromWorld(rt, point.Position, camera));
        }
        return m_vConvertPoints;
    }

    /// <summary>Dyes one part of the model.</summary>
    public void SetColor(int index, Color c1, Color c2, Color c3)
    {
        if (index < 0 || index >= RenderTargets.Length || RenderTargets[index] is not { IsDestroyed: false } part)
            return;
        MaterialParamKit.SetObjectColor(part, "_BaseColor", c1);
        MaterialParamKit.SetObjectColor(part, "_MaskColor", c2);
        MaterialParamKit.SetObjectColor(part, "_MaskColor2", c3);
    }

    public void SetShadowEnable(bool enable)
    {
        if (RenderTargets.Length > 0 && RenderTargets[0] is { IsDestroyed: false } part)
            part.Material?.SetPassEnabled("SRPDefaultUnlit", enable);
    }

    public void SetUIGammaSpaceEnable(bool enable)
    {
        foreach (var part in RenderTargets)
        {
            if (!part || part.Material is not { } material)
                continue;
            if (enable)
                material.EnableKeyword("_UI_GAMMA_SPACE_ON");
            else
                material.DisableKeyword("_UI_GAMMA_SPACE_ON");
            material.SetFloat("_UIGammaSpaceOn", enable ? 1 : 0);
        }
    }

    /// <summary>Lets the animal below this object do one thing after the other.</summary>
    public void PlayHorseIdle()
    {
        if (!m_pEquipAnim)
            m_pEquipAnim = GetComponentInChildren<Animator>(true);
        if (!m_pEquipAnim)
            return;
        CancelCalls(nameof(SetRandomValue));
        SetRandomValue();
        CallRepeatedly(nameof(SetRandomValue), IdleSeconds, IdleSeconds);
    }

    public void SetRandomValue()
    {
        if (m_pEquipAnim)
            m_pEquipAnim.SetInteger(randomParameter, GameRandom.Range(1, 4));
    }

    /// <summary>Whether manes, tails and cloaks swing.</summary>
    public void ActiveBonePhysics(bool active)
    {
        foreach (var bones in GetComponentsInChildren<SpringyBones>(true))
            bones.enabled = active;
    }

    protected override void Awake()
    {
        PointTargets = new Transform?[Math.Max(0, PointCount)];
        RenderTargets = new Renderer?[Math.Max(0, RenderCount)];
    }

    protected override void OnDestroy()
    {
        PointTargets = [];
        RenderTargets = [];
        m_vConvertPoints.Clear();
        m_pEquipAnim = null;
    }
}
