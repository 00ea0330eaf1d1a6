using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;
using ORN.Base.Foundation.UIHelper;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>Sees each panel before it is shown.</summary>
public class ORNDidSetupComplianceUIListener
{
    public virtual void DidSetupUI(ORNMarloCompliancePanelBehaviour panel)
    {
    }
}

/// <summary>Holds the open panels of the SDK's own look, gives the back key to the newest, and closes with the last.</summary>
public class MarloCompliancePanelContainerBehaviour : ORNUIModuleBaseBehaviour, ORNSDKBehaviourLifecycleListener
{
    private const string TAG = "MarloCompliancePanelContainerBehaviour", uiTemplateName = "ORNComplianceUI";

    /// <summary>Between a panel and the window's edge, in the panel's units.</summary>
    private const float Margin = 40;

    private readonly List<ORNMarloCompliancePanelBehaviour> uiList = [];
    private GameObject? uiTemplate;
    private float? ownScale;
    private ORNDidSetupComplianceUIListener? didSetupListener;

    // One that is about to be destroyed would take the next panel along.
    public MarloCompliancePanelContainerBehaviour() => DestroyOnClosed = false;

    public override ORNUIPriority GetUIPriority() => ORNUIPriority.Priority;

    public override ORNBackKeyHandler? GetUIBackKeyHandler() => uiList is [var newest, ..] ? () => newest.OnBackKey() : null;

    public void SetDidSetupComplianceUIListener(ORNDidSetupComplianceUIListener? listener) => didSetupListener = listener;

    /// <summary>Shows the container, and readies a panel to be shown in it.</summary>
    /// <param name="name">Panels that have gone are used again under their names.</param>
    public T GetCompliancePanel<T>(string name) where T : ORNMarloCompliancePanelBehaviour
    {
        UniformLogger.Debug(TAG, "ShowCompliancePanel");
        ShowUIPanel();
        var found = Array.Find(PanelParts.ChildrenOf(Transform), child => child.Name == name && !child.ActiveSelf);
        if (!found)
        {
            UniformLogger.Debug(TAG, "Instantiate " + name);
            found = EngineObject.Copy(uiTemplate!, Transform);
            found.Name = name;
        }
        var panel = GameObjectComponentHelper.AddComponent<T>(found)!;
        didSetupListener?.DidSetupUI(panel);
        return panel;
    }

    public void UIModulePreparing(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
        if (behaviour is ORNMarloCompliancePanelBehaviour panel)
            uiList.Insert(0, panel);
    }

    public void UIModuleShown(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
    }

    public void UIModuleClosed(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
        if (behaviour is ORNMarloCompliancePanelBehaviour panel && uiList.Remove(panel) && uiList.Count == 0)
            CloseUIPanel();
    }

    protected override void OnBindObject()
    {
        uiTemplate = uiTemplate ? uiTemplate : GameObject.FindBelow(uiTemplateName);
        uiTemplate?.SetActive(false);
    }

    protected override void ShowView()
    {
        base.ShowView();
        FitWindow();
    }

    protected override void OnRectChanged() => FitWindow();

    /// <summary>Made for a wide window, it would be too large for the upright one that this may have become.</summary>
    private void FitWindow()
    {
        if (uiTemplate?.Transform is not RectTransform panel || Transform.Parent is not RectTransform window)
            return;
        ownScale ??= Transform.LocalScale.x;
        var scale = Math.Min(ownScale.Value, window.Rect.width / (panel.Rect.width + 2 * Margin));
        Transform.LocalScale = new Vector3(scale, scale, 1);
    }

    protected override void OnBindData() => ORNUIModuleManager.Instance.AddLifecycleListener(this);

    protected override bool OnCleaningUpView()
    {
        foreach (var panel in uiList.ToArray())
            panel.CloseUIPanel();
        return uiList.Count == 0;
    }

    /// <summary>Also when the object is destroyed.</summary>
    protected override void OnClosed() => ORNUIModuleManager.Instance.RemoveLifecycleListener(this);
}
