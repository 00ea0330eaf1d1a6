using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Foundation.Log;
using ORN.Framework;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>
/// Holds the open error dialogs, the newest first. It comes with the first one, gives the back key to the newest, and goes with the last.
/// </summary>
public class SimpleErrorDialogBackground : ORNUIModuleBaseBehaviour, ORNSDKBehaviourLifecycleListener
{
    private const string TAG = "ORNSimpleErrorDialogBackground";

    private readonly List<ORNSimpleErrorDialog> children = [];
    private readonly KeyTaker keyTaker;
    private GameObject? _childTemplate;
    private bool needMerge;
    private bool lifeCycleRegistered;

    public SimpleErrorDialogBackground()
    {
        DestroyOnClosed = false;
        keyTaker = new KeyTaker(this);
    }

    /// <summary>What each dialog is copied from: the game's own, or the one in the theme's template.</summary>
    public GameObject? ChildTemplate
    {
        get
        {
            if (_childTemplate)
                return _childTemplate;
            _childTemplate = Transform.Find(ORNSimpleErrorDialog.RootNodeName)?.GameObject;
            if (!_childTemplate)
                return null;
            needMerge = true;
            _childTemplate.SetActive(false);
            return _childTemplate;
        }
        set
        {
            _childTemplate = value;
            value?.SetActive(false);
        }
    }

    public void ShowDialog(ORNSimpleErrorDialogProvider provider)
    {
        if (!lifeCycleRegistered)
            UIModuleLifecycleManager.Instance.AddLifecycleListener(this);
        lifeCycleRegistered = true;
        if (InstantiateChild() is not { } dialog)
        {
            UniformLogger.Error(TAG, "Can not get ORNSimpleErrorDialog instantiated");
            return;
        }
        dialog.SetProvider(provider);
        dialog.ShowUIPanel();
    }

    public ORNSimpleErrorDialog? InstantiateChild()
    {
        UniformLogger.Debug(TAG, "InstantiateChild");
        if (ChildTemplate is { } template)
            return Copy(template, Transform).AddComponent<ORNSimpleErrorDialog>();
        UniformLogger.Error(TAG, "无法找到模板节点 " + ORNSimpleErrorDialog.RootNodeName);
        return null;
    }

    /// <summary>Above all panels, unless the game has given it a place.</summary>
    public override ORNUIPriority GetUIPriority() => needMerge ? ORNUIPriority.Critical : ORNUIPriority.Invalid;

    public override ORNBackKeyHandler? GetUIBackKeyHandler()
    {
        if (children is [var newest, ..])
            return () => newest.OnBackKey();
        UniformLogger.Debug(TAG, "No child to handle backkey");
        return null;
    }

    public void UIModulePreparing(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
        if (typeOfBehaviour != typeof(ORNSimpleErrorDialog))
            return;
        UniformLogger.Debug(TAG, "UIModulePreparing " + behaviour.Name);
        children.Insert(0, (ORNSimpleErrorDialog)behaviour);
        ShowUIPanel();
        Transform.SetAsLastSibling();
        // What was opened after the first dialog lies below the new one.
        ORNUIStackManagementHandler taker = needMerge ? this : keyTaker;
        UIStackManager.Instance.OnUIClosed(taker);
        UIStackManager.Instance.OnUIShown(taker);
    }

    public void UIModuleShown(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
    }

    public void UIModuleClosed(ORNBaseBehaviour behaviour, Type typeOfBehaviour)
    {
        if (typeOfBehaviour != typeof(ORNSimpleErrorDialog))
            return;
        children.Remove((ORNSimpleErrorDialog)behaviour);
        if (children.Count == 0)
            CloseUIPanel();
    }

    protected override void OnClosed() => UIStackManager.Instance.OnUIClosed(keyTaker);

    protected override void OnBindObject()
    {
    }

    protected override void OnBindData()
    {
    }

    /// <summary>First all dialogs close, and with the last one the background.</summary>
    protected override bool OnCleaningUpView()
    {
        if (children.Count > 0)
        {
            foreach (var dialog in children.ToArray())
                dialog.CloseUIPanel();
            return false;
        }
        StopListening();
        return true;
    }

    protected override void OnDestroy()
    {
        StopListening();
        ORNErrorDialogUtils.SharedInstance().Forget(this);
    }

    private void StopListening()
    {
        UIModuleLifecycleManager.Instance.RemoveLifecycleListener(this);
        lifeCycleRegistered = false;
    }

    /// <summary>
    /// Brings the back key to dialogs of the game's own, which stay in its scene and open when the SDK's panels are closed.
    /// </summary>
    private sealed class KeyTaker(SimpleErrorDialogBackground dialogs) : ORNUIStackManagementHandler
    {
        public Transform? GetUITransform() => null;

        public void CloseUI()
        {
        }

        public ORNUIPriority GetUIPriority() => ORNUIPriority.Critical;

        public ORNBackKeyHandler? GetUIBackKeyHandler() => dialogs.GetUIBackKeyHandler();
    }
}
