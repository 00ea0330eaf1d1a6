using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>The transform slot of an instance, and the place of that entry; -1 while it has none.</summary>
public struct TransformIdValue
{
    public int idx;
    public RenderDataState<int> value;
}

/// <summary>Half of an instance's numbers, and the place of that entry; -1 while it has none.</summary>
public struct Float4x4Value
{
    public int idx;
    public RenderDataState<Matrix4x4> value;
}

/// <summary>
/// One instance: up to nine quads that share a place, a colour and an angle. It keeps a copy of its 32 numbers, whose meaning stands in
/// the shader <c>HUD/Instanced</c>. Setters change only the copy; the owner writes it to the batch when all is set.
/// </summary>
public sealed class HudDataSnippet(HudComponentBase _componet)
{
    private const string FirstName = "_Param1", SecondName = "_Param2";
    private const int Half = 16, Ids = 9, Places = 14, Sizes = 16, Kind = 25, Angle = 28, IsText = 29, Tint = 30;

    public TransformIdValue transValue = new() { idx = -1 };
    public Float4x4Value param1 = new() { idx = -1 }, param2 = new() { idx = -1 };
    public readonly HudComponentBase componet = _componet;

    /// <summary>Shown by its component.</summary>
    public bool m_Show { get; private set; } = true;

    /// <summary>Enabled with its canvas.</summary>
    public bool m_Enable { get; private set; } = true;

    public HudRendererBatch? rendererBatch => componet.rendererBatch;

    public int rootId => componet.rootId;

    public void Init(bool show, int transId)
    {
        (m_Show, m_Enable) = (show, true);
        transValue.value.data = transId;
        param1.value.data = param2.value.data = default;
        SetShowFlags();
    }

    public bool CanShow() => m_Show && m_Enable;

    public void SetShow(bool show)
    {
        if (m_Show == show)
            return;
        m_Show = show;
        UpdateShowState();
    }

    public void SetEnable(bool enable)
    {
        if (m_Enable == enable)
            return;
        m_Enable = enable;
        UpdateShowState();
    }

    public void UpdateShowState()
    {
        SetShowFlags();
        WriteData();
    }

    public void WriteParam1Data()
    {
        if (param1.idx != -1)
            rendererBatch?.SetFloat4x4(FirstName, param1.idx, param1.value);
    }

    public void WriteParam2Data()
    {
        if (param2.idx != -1)
            rendererBatch?.SetFloat4x4(SecondName, param2.idx, param2.value);
    }

    public void WriteTransformData()
    {
        if (transValue.idx != -1)
            rendererBatch?.SetTransformId(transValue.idx, transValue.value);
    }

    public void WriteParamData()
    {
        WriteParam1Data();
        WriteParam2Data();
    }

    public void WriteData()
    {
        WriteParamData();
        WriteTransformData();
    }

    /// <summary>Takes new places in the batch, after those of its root have been removed.</summary>
    public void OnReorder()
    {
        if (rendererBatch is not { } batch)
            return;
        var root = rootId;
        transValue.idx = batch.AddTransformId(root, transValue.value);
        param1.idx = batch.AddFloat4x4(FirstName, root, param1.value);
        param2.idx = batch.AddFloat4x4(SecondName, root, param2.value);
        if (param1.idx != transValue.idx)
            EngineLog.Error("data mismatch error!!!");
        if (param2.idx != transValue.idx)
            EngineLog.Error("data mismatch error!!!");
    }

    /// <summary>Its places in the batch are somebody else's from now on.</summary>
    public void ForgetSlots() => transValue.idx = param1.idx = param2.idx = -1;

    public void SetValue(int paramIndex, float value)
    {
        if (paramIndex < Half)
            param1.value.data[paramIndex] = value;
        else
            param2.value.data[paramIndex - Half] = value;
    }

    public float GetValue(int paramIndex) => paramIndex < Half ? param1.value.data[paramIndex] : param2.value.data[paramIndex - Half];

    public void SetSpriteId(int index, int spriteId)
    {
        var place = Ids + index / 2;
        var both = HudUtils.ToTowFloat(GetValue(place));
        SetValue(place, index % 2 == 0 ? HudUtils.ToOneFloat(spriteId + 1, both.y) : HudUtils.ToOneFloat(both.x, spriteId + 1));
    }

    /// <param name="position">Its lower left corner.</param>
    public void SetSpritePositon(int index, Vector2 position) => SetValue(index, HudUtils.ToOneFloat(position.x, position.y));

    public Vector2 GetSpritePosition(int index) => HudUtils.ToTowFloat(GetValue(index));

    public void SetSpriteSize(int index, Vector2 size) => SetValue(Sizes + index, HudUtils.ToOneFloat(size.x, size.y));

    public Vector2 GetSpriteScale(int index) => HudUtils.ToTowFloat(GetValue(Sizes + index));

    /// <summary>No quad has a size any more.</summary>
    public void ResetNineParam()
    {
        ClearNineParam(ref param1.value.data);
        ClearNineParam(ref param2.value.data);
    }

    public static void ClearNineParam(ref Matrix4x4 parma)
    {
        for (var i = 0; i < HudComponent.quadCount; i++)
            parma[i] = 0;
    }

    public void SetColor(Color32 color)
    {
        var packed = HudUtils.ColorToFloat(color);
        SetValue(Tint, packed.x);
        SetValue(Tint + 1, packed.y);
    }

    /// <param name="position">In units of the world.</param>
    public void SetPosition(Vector2 position)
    {
        SetValue(Places, position.x);
        SetValue(Places + 1, position.y);
    }

    /// <param name="angle">In degrees.</param>
    public void SetAngle(float angle) => SetValue(Angle, angle * 0.017453292f);

    public void SetTextOrImage(bool text) => SetValue(IsText, text ? 1 : 0);

    public void SetAlignment(int len) => SetValue(IsText, len);

    /// <summary>How much of a picture is seen, from which end and along which axis.</summary>
    public void SetAmount(float amount, int origin, int method)
    {
        SetValue(Kind, method);
        SetValue(Kind + 1, origin);
        SetValue(Kind + 2, amount);
    }

    public void SetTmpParam(float padding, float scale)
    {
        SetValue(Kind, 1);
        SetValue(Kind + 1, scale);
        SetValue(Kind + 2, padding);
    }

    private void SetShowFlags() => transValue.value.show = param1.value.show = param2.value.show = CanShow();
}
