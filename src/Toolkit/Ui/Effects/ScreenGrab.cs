using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Toolkit.Ui;

/// <summary>Shows what was on the screen a moment ago, as the still ground of a panel.</summary>
public class ScreenGrab : Behaviour
{
    /// <summary>The raw image on the object unless set.</summary>
    [Stored] private RawImage? screenTex;

    /// <summary>Called once the picture is there.</summary>
    public Action? captureCompleteFun;

    private RenderTarget? curScreenRT;
    private int frameCount;
    private bool isCapture;

    /// <summary>Nothing is drawn while the window is minimised.</summary>
    private bool isDrawn;

    public RawImage? ScreenTex => screenTex ? screenTex : screenTex = GetComponent<RawImage>();

    /// <summary>The picture is there two frames later.</summary>
    public void CaptureScreen()
    {
        isCapture = true;
        isDrawn = !Graphics.IsAvailable;
        frameCount = 0;
        SetGrabbing(true);
    }

    /// <summary>Keeps and shows what has been grabbed.</summary>
    public void SetScreenTex()
    {
        isCapture = false;
        SetGrabbing(false);
        ReleaseScreen();
        if (Shader.GetGlobalTexture(RenderPipelineDefine.GRAB_CACHE_RT) is not RenderTarget { IsDestroyed: false } grabbed)
            return;
        curScreenRT = TargetPool.Take(Screen.Width, Screen.Height, depth: false);
        var commands = CommandList.Take("Screen grab");
        commands.Copy(grabbed, curScreenRT);
        commands.Run();
        commands.Return();
        if (ScreenTex is { } image)
            image.Texture = curScreenRT;
    }

    protected override void Update()
    {
        frameCount++;
        if (frameCount <= 1 || !isCapture || !isDrawn)
            return;
        SetScreenTex();
        captureCompleteFun?.Invoke();
    }

    protected override void OnCameraRendered(Camera camera) =>
        isDrawn |= !camera.TargetTexture && (camera.CullingMask & 1 << Layers.UI) != 0;

    protected override void OnDisable()
    {
        if (isCapture)
            SetGrabbing(false);
        isCapture = false;
        ReleaseScreen();
    }

    private static void SetGrabbing(bool active) =>
        RenderPipelineMgr.Instance.SetRendererFeatureActive(RendererDataType.UI, RendererFeatureType.ScreenGrab, active);

    private void ReleaseScreen()
    {
        if (curScreenRT is null)
            return;
        // What goes back to the pool may soon show something else.
        if (ScreenTex is { } image && ReferenceEquals(image.Texture, curScreenRT))
            image.Texture = null;
        TargetPool.Return(curScreenRT);
        curScreenRT = null;
    }
}
