using System;
using System.Collections;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>
/// A panel of the SDK. It is made inactive, and showing it binds its parts by their names, fits fonts and direction to the language,
/// puts it into its layer and moves it in. A subclass binds and fills, and answers whether it may close and what the back key does.
/// </summary>
public abstract partial class ORNUIModuleBaseBehaviour : ORNBaseBehaviour, ORNUIStackManagementHandler
{
    private const string TAG = "ORNUIModuleBehaviourBase";

    private static readonly string[] versionNames = ["PrefabsVersion", "PrefabsVersionYellowG", "PrefabsVersionSlateGrey"];

    private readonly FontLoader fontLoader = new();
    private readonly NavigationBar navigationBar = new();
    private bool isExitFinished;

    /// <summary>Otherwise the panel stays, hidden, and can be shown again.</summary>
    public bool DestroyOnClosed { get; set; } = true;

    public static bool IsThemeStyleYellowG => ORNUIFramework.Instance.ThemeStyle == ORNThemeStyle.YellowG;

    /// <summary>The panel has begun to go; further closes change nothing.</summary>
    protected bool IsClosing { get; private set; }

    /// <summary>null: the panel is there, and gone, at once.</summary>
    protected virtual ORNAnimatorControllerInfo? AnimatorControllerInfo => null;

    public virtual Transform GetUITransform() => Transform;

    public abstract ORNBackKeyHandler? GetUIBackKeyHandler();

    public virtual ORNUIPriority GetUIPriority() => ORNUIPriority.Normal;

    public virtual void CloseUI()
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

    /// <summary>Does nothing for a panel that is active.</summary>
    public void ShowUIPanel()
    {
        if (GameObject.ActiveSelf)
            return;
        FoundationLog.Debug(TAG, "Prefab Info: " + GetUIVersion());
        isExitFinished = IsClosing = false;
        ORNUIFramework.Instance.ModuleLifecycleManager.UIModulePreparing(this);
        GameObject.SetActive(true);
        SetFonts();
        ORNUIFramework.Instance.ConvertTexts(GameObject);
        InitializeView();
        UpdateLayout();
        ShowView();
    }

    /// <summary>Does nothing for a panel that is inactive, or refuses.</summary>
    public void CloseUIPanel()
    {
        if (!GameObject.ActiveSelf || IsClosing && !isExitFinished || !OnCleaningUpView())
            return;
        isExitFinished = false;
        IsClosing = true;
        LeaveStack();
        PlayExit();
    }

    /// <returns>the version that the template's designers have written into it</returns>
    public string GetUIVersion()
    {
        if (Transform.GetComponentsInChildren<Transform>(true).FirstOrDefault(at => versionNames.Contains(at.Name)) is { } version)
            return version.GetComponent<Text>()?.text ?? "";
        FoundationLog.Debug(TAG, "Prefab has not Version object!");
        return "";
    }

    /// <returns>the target if there is one, else the first object of that name below the panel, itself included</returns>
    public GameObject? BindGameObject(GameObject? target, string targetName) => target ? target : GameObject.FindBelow(targetName);

    /// <inheritdoc cref="BindGameObject(GameObject?, string)"/>
    public T? BindGameObject<T>(T? target, string targetName) where T : Component => GameObject.BindPart(target, targetName, TAG);

    /// <returns>the first one that is not on the root itself</returns>
    public static T? FindComponentInChildren<T>(GameObject rootObject) where T : Component =>
        rootObject.GetComponentsInChildren<T>(true).FirstOrDefault(component => component.GameObject != rootObject);

    public static T? FindComponentInChildren<T>(GameObject rootObject, string name) where T : Component =>
        rootObject.GetComponentsInChildren<T>(true).FirstOrDefault(component => component.Name == name);

    public virtual void ResetInternalStates()
    {
    }

    protected abstract void OnBindObject();

    protected abstract void OnBindData();

    /// <returns>false keeps the panel open</returns>
    protected virtual bool OnCleaningUpView() => true;

    protected virtual void OnShown()
    {
        if (!ORNFoundation.IsPrefabFlagEnabled)
            return;
        if (GameObject.FindBelow("StyleType") is { } style)
            ThemeMark.Show(style);
        else
            FoundationLog.Debug(TAG, "Prefab has not StyleType object!");
    }

    protected virtual void OnClosed()
    {
    }

    /// <summary>Once in each frame.</summary>
    protected virtual void OnUnityUpdate()
    {
    }

    protected virtual void InitializeView()
    {
        OnBindObject();
        OnBindData();
    }

    protected virtual void ShowView()
    {
        var priority = GetUIPriority();
        FoundationLog.Debug(TAG, $"ShowView GetUIPriority() : {priority}");
        if (priority != ORNUIPriority.Invalid)
            UIStackManager.Instance.OnUIShown(this);
        PlayEnter();
    }

    protected virtual void UpdateLayout()
    {
        navigationBar.Arrange(GameObject, GetCurrentLanguage());
        if (IsActiveAndEnabled)
            StartRoutine(RebuildLayout());
        else
            LayoutRebuilder.RebuildNow(Transform.Parent as RectTransform);
    }

    /// <summary>At the end of the frame, when texts know their sizes.</summary>
    public IEnumerator RebuildLayout()
    {
        yield return new WaitFrameEnd();
        LayoutRebuilder.RebuildNow(Transform.Parent as RectTransform);
    }

    protected override void Update()
    {
        PanelClock.Advance(this);
        OnUnityUpdate();
    }

    /// <summary>Also runs when somebody else hides the panel, or its scene goes.</summary>
    protected override void OnDisable() => FinishClose();

    private void SetFonts()
    {
        if (ORNUIFramework.Instance.FontInfoProvider is not { } fonts)
            return;
        foreach (var text in GetAllText(Transform))
        {
            var path = fonts.GetFontPath(GetCurrentLanguage(), text.Name, GetType().FullName!);
            if (fontLoader.GetFont(path) is { } font)
                text.Font = font;
        }
    }

    private void LeaveStack()
    {
        if (GetUIPriority() != ORNUIPriority.Invalid)
            UIStackManager.Instance.OnUIClosed(this);
    }

    private void FinishShow()
    {
        OnEnterAnimationDone();
        enterCalls.Release();
        OnShown();
        ORNUIFramework.Instance.ModuleLifecycleManager.UIModuleShown(this);
        FoundationLog.Debug(TAG, "UIModuleShown Over");
    }

    private void FinishClose()
    {
        if (isExitFinished)
            return;
        isExitFinished = true;
        LeaveStack();
        OnExitAnimationDone();
        enterCalls.Release();
        exitCalls.Release();
        if (!IsDestroyed && GameObject.ActiveSelf)
            GameObject.SetActive(false);
        try
        {
            OnClosed();
        }
        finally
        {
            // A caller's failure leaves no shade over the game.
            ORNUIFramework.Instance.ModuleLifecycleManager.UIModuleClosed(this);
            if (DestroyOnClosed && !IsDestroyed)
                Destroy(GameObject);
        }
    }
}

/// <summary>A part of another panel, shown and closed in the same way. It never gets the back key by itself: its owner passes it on.</summary>
public abstract class ORNUIModuleSubPanelBehaviour : ORNUIModuleBaseBehaviour
{
    public override ORNUIPriority GetUIPriority() => ORNUIPriority.Invalid;

    public override ORNBackKeyHandler? GetUIBackKeyHandler() => null;

    public abstract bool OnBackKey();
}
