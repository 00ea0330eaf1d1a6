using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Render;

/// <summary>Gives windows a blurred picture of what is behind them.</summary>
public class UIBlurMgr : TSingleton<UIBlurMgr>
{
    private List<UIBlurMask> _blurMaskList = [];
    private List<Action> _finishActionList = [];

    /// <summary>Looked up each time, since another quality level may draw with another pipeline.</summary>
    public UIBlurFeature? UIBlurFeature =>
        RenderPipelineMgr.Instance.GetRendererFeature(RendererDataType.UI, RendererFeatureType.UIBlur) as UIBlurFeature;

    /// <summary>Those that wait for the next blur.</summary>
    public List<UIBlurMask> UIBlurMaskList => _blurMaskList;

    /// <summary>Called after it, in this order.</summary>
    public List<Action> FinishActionList => _finishActionList;

    internal bool IsAwaited => _blurMaskList.Count > 0 || _finishActionList.Count > 0;

    /// <summary>Hides what the mask holds until its picture is there. Where nothing can blur, it is shown without one.</summary>
    public void BlurUIMask(UIBlurMask? uiBlurMask, Action? finishAction = null)
    {
        if (!uiBlurMask)
        {
            Log.Error("uiBlurMask is null");
            finishAction?.Invoke();
            return;
        }
        uiBlurMask.ClearColor();
        if (!Graphics.IsAvailable || UIBlurFeature is not { Active: true } feature)
        {
            uiBlurMask.ChildMask?.SetActive(true);
            finishAction?.Invoke();
            return;
        }
        uiBlurMask.ChildMask?.SetActive(false);
        _blurMaskList.Add(uiBlurMask);
        if (finishAction is not null)
            _finishActionList.Add(finishAction);
        feature.DisableFeatureRun(false);
    }

    public void SetDisableBlur(bool disable) => UIBlurFeature?.DisableFeatureRun(disable);

    /// <summary>
    /// The pictures are there. They are shown when the frame is over, because windows and scripts may change the cameras, which are
    /// still being drawn. What is asked for from now on waits for the next blur.
    /// </summary>
    internal void Finish()
    {
        var (masks, told) = (_blurMaskList, _finishActionList);
        (_blurMaskList, _finishActionList) = ([], []);
        MainThread.Post(() =>
        {
            // The game has ended meanwhile, and with it the scripts that would be told.
            if (!HasInstance())
                return;
            foreach (var mask in masks)
            {
                if (mask && !_blurMaskList.Contains(mask))
                    mask.Show();
            }
            foreach (var action in told)
                Call(action);
        });
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        _blurMaskList.Clear();
        _finishActionList.Clear();
    }

    private static void Call(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "telling that a window's blurred picture is there");
        }
    }
}
