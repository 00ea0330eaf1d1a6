using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Holds the blurred picture that a panel shows of what is behind it, on the raw image of its object.</summary>
public class UIBlurMask : Behaviour
{
    private GameObject? m_ChildMask;
    private RawImage? m_BlurMask;
    private RenderTarget? m_renderTexture;

    public RawImage? BlurMask => m_BlurMask ? m_BlurMask : m_BlurMask = GetComponent<RawImage>();

    /// <summary>What is shown once the picture is there.</summary>
    public GameObject? ChildMask => m_ChildMask ? m_ChildMask : m_ChildMask = Transform.ChildCount > 0 ? Transform.GetChild(0).GameObject : null;

    /// <summary>Half as wide and high as the screen. It is kept for later pictures.</summary>
    public RenderTarget RenderTexture => m_renderTexture ??= TargetPool.Take(Screen.Width / 2, Screen.Height / 2, depth: false);

    public void ClearColor() => BlurMask?.Color = Color.Clear;

    public void ResetColor() => BlurMask?.Color = Color.White;

    /// <summary>Shows the picture, and what lies on it.</summary>
    internal void Show()
    {
        ResetColor();
        ChildMask?.SetActive(true);
        BlurMask?.Texture = RenderTexture;
    }

    public void FreeRes()
    {
        if (m_renderTexture is null)
            return;
        if (BlurMask is { } image)
            image.Texture = null;
        TargetPool.Return(m_renderTexture);
        m_renderTexture = null;
    }

    protected override void OnDestroy() => FreeRes();
}

/// <inheritdoc/>
public class OpenUIBlurMask : UIBlurMask;
