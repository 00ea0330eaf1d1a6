using System;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UIHelper;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>Holds one panel as its part, hands it the back key, and closes with it. Which one it is, the last that is asked for decides.</summary>
public abstract class SubPanelContainer : ORNUIModuleBaseBehaviour, ORNSDKBehaviourLifecycleListener
{
    private GameObject? childRootObject;

    protected ORNUIModuleSubPanelBehaviour? Child { get; private set; }

    public override ORNBackKeyHandler? GetUIBackKeyHandler() => Child ? () => Child.OnBackKey() : null;

    public void UIModulePreparing(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
    }

    public void UIModuleShown(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
    }

    public void UIModuleClosed(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
        if (!Child || behaviour != Child)
            return;
        Child = null;
        CloseUIPanel();
    }

    /// <summary>It hears of its panel only while it is open itself.</summary>
    protected override void OnBindObject() => ORNUIModuleManager.Instance.AddLifecycleListener(this);

    protected override void OnBindData()
    {
    }

    /// <summary>Also when the object is destroyed.</summary>
    protected override void OnClosed() => ORNUIModuleManager.Instance.RemoveLifecycleListener(this);

    /// <summary>Readies the panel to be shown, and so hides it.</summary>
    protected T? Host<T>(string rootNodeName) where T : ORNUIModuleSubPanelBehaviour
    {
        childRootObject = BindGameObject(childRootObject, rootNodeName);
        childRootObject?.SetActive(false);
        var panel = GameObjectComponentHelper.TryAttachingScript<T>(childRootObject);
        Child = panel;
        return panel;
    }
}
