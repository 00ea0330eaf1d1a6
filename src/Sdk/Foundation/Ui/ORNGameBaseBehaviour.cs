using System;
using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>A screen of the game that wants its place among the SDK's panels for the back key, without being one.</summary>
public abstract class ORNGameBaseBehaviour : ORNBaseBehaviour, ORNUIStackManagementHandler
{
    private const string TAG = "ORNGameBaseBehaviour";

    public virtual ORNUIPriority GetUIPriority() => ORNUIPriority.Invalid;

    public Transform GetUITransform() => Transform;

    public virtual ORNBackKeyHandler? GetUIBackKeyHandler() => () =>
    {
        if (IsAndroidBackKeyPressedToCloseAvailable())
            CloseUIPanel();
    };

    public void ShowUIPanel()
    {
        WillShowUIPanel();
        UIStackManager.Instance.OnUIShown(this);
    }

    public void CloseUI()
    {
        try
        {
            CloseUIPanel();
        }
        catch (Exception e)
        {
            FoundationLog.Error(TAG, "CloseUIPanel Exception : " + e.Message, e);
        }
    }

    public virtual void CloseUIPanel()
    {
        if (WillCloseUIPanel())
            UIStackManager.Instance.OnUIClosed(this);
    }

    protected abstract bool IsAndroidBackKeyPressedToCloseAvailable();

    protected abstract void WillShowUIPanel();

    /// <returns>false keeps the screen open</returns>
    protected abstract bool WillCloseUIPanel();
}
