/*
 * Binds its controls in Awake, and from Start on lets RefreshUI choose between the disabled and
 * the enabled view, and between the header menu for landscape and the content menu for portrait.
 * The chosen menu's buttons lead through SwitchContentInfo to ShowInfo, which lights one button
 * and shows one part. The arrays of names, panels and buttons share one index, and
 * currentShowInfoIndex keeps the choice from one refresh to the next. Sending the log runs beside
 * this and needs only a console service.
 */
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Core.Components;
using ORN.Debugger.Utils;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Debugger.UI;

/// <summary>Shows what the SDK knows, in three parts, and sends its log in. Before the SDK's start it can only do the latter.</summary>
public class DORNMainPanel : Behaviour
{
    private const string TAG = "DGMainPanel", SendLog = "提交日志", Sending = "发送中......";
    /// <summary>
    /// Room kept free above the main content in portrait, where the content menu is shown: its top
    /// offset becomes -80, against 0 in landscape.
    /// </summary>
    private const float MenuHeight = 80;

    private static readonly string[] buttonNames = ["Menu.Button.BaseInfo", "Menu.Button.ConfToml", "Menu.Button.AppConf"];

    /// <summary>
    /// Slot i belongs to buttonNames[i] and buttons[i]; a part that can't be bound leaves null.
    /// </summary>
    private readonly DORNInfoPanelBase?[] panels = new DORNInfoPanelBase?[buttonNames.Length];
    private readonly Button?[] buttons = new Button?[buttonNames.Length];
    private Button? sendLogButton;
    private Text? sendLogText;
    private GameObject? headerMenu, contentMenu, mainContent, disablePanel, enablePanel;
    private bool isInit;
    private int currentShowInfoIndex;

    /// <summary>At each opening, and when the screen has been turned.</summary>
    public void RefreshUI()
    {
        // A call that comes before Start loses nothing, since Start calls RefreshUI itself.
        if (!isInit)
            return;
        bool inited = ComponentManager.SharedInstance.IsInited(), isPortrait = ApplicationHelper.IsPortrait();
        disablePanel?.SetActive(!inited);
        enablePanel?.SetActive(inited);
        headerMenu?.SetActive(inited && !isPortrait);
        contentMenu?.SetActive(inited && isPortrait);
        ((RectTransform?)mainContent?.Transform)?.OffsetMax = new Vector2(0, isPortrait ? -MenuHeight : 0);
        // The buttons stay unbound and the parts unrefreshed until a call finds the SDK
        // initialized.
        if (!inited)
            return;
        // Each menu has buttons of its own under the same names, so the array must point at those
        // of the visible menu before ShowInfo colors them.
        BindMenu((isPortrait ? contentMenu : headerMenu)!);
        ShowInfo(currentShowInfoIndex);
    }

    /// <param name="index">-1 is the first part. With one that doesn't exist, what is shown stays.</param>
    public void SwitchContentInfo(int index)
    {
        index = index == -1 ? 0 : index;
        // The button of the part on show does nothing; RefreshUI goes straight to ShowInfo when
        // that part has to be filled again.
        if (index != currentShowInfoIndex)
            ShowInfo(index);
    }

    /// <summary>A touched button keeps it, too.</summary>
    public static void SetButtonNormalColor(Button button, float r, float g, float b, float a)
    {
        var color = new Color(r, g, b, a);
        button.Colors = button.Colors with { normal = color, selected = color };
    }

    protected override void Awake()
    {
        sendLogButton = GameObject.BindChildComponent(sendLogButton, "Header.SendLogButton");
        sendLogText = GameObject.BindChildComponent(sendLogText, "Header.SendLogButton.Text");
        headerMenu = GameObject.BindChildGameObject(null, "Header.Menu");
        contentMenu = GameObject.BindChildGameObject(null, "InfoContent.Menu");
        mainContent = GameObject.BindChildGameObject(null, "InfoContent.Main");
        disablePanel = GameObject.BindChildGameObject(null, "Content.DisablePanel");
        enablePanel = GameObject.BindChildGameObject(null, "Content.EnablePanel");
        panels[0] = GameObject.BindScriptComponent<DORNBaseInfoPanel>("Content.BaseInfoPanel");
        panels[1] = BindText("Content.TomlConfPanel", DORNTextInfoPanelType.TomlConf);
        panels[2] = BindText("Content.AppConfPanel", DORNTextInfoPanelType.AppConf);
        sendLogText?.text = SendLog;
        sendLogButton?.Clicked.Add(Send);
        // Closing only deactivates the object, so the bindings and the chosen part are still there
        // at the next opening.
        GameObject.BindChildComponent<Button>(null, "Header.CloseButton")?.Clicked.Add(() => GameObject.SetActive(false));
    }

    protected override void Start()
    {
        DORNLogUtils.Debug(TAG, "Start");
        // Has to come before the call, which would otherwise return at once.
        isInit = true;
        RefreshUI();
    }

    private DORNTextInfoPanel? BindText(string name, DORNTextInfoPanelType type)
    {
        var panel = GameObject.BindScriptComponent<DORNTextInfoPanel>(name);
        panel?.SetPanelType(type);
        return panel;
    }

    private void BindMenu(GameObject menu)
    {
        for (var i = 0; i < buttons.Length; i++)
        {
            // Each handler needs a copy of its own: the lambdas would share i, which is 3 by the
            // time of a click.
            var index = i;
            buttons[i] = menu.BindChildComponent<Button>(null, buttonNames[i]);
            // Binding is repeated at each refresh, so without this one click would run several
            // handlers.
            buttons[i]?.Clicked.Clear();
            buttons[i]?.Clicked.Add(() => SwitchContentInfo(index));
        }
    }

    private void ShowInfo(int index)
    {
        currentShowInfoIndex = index;
        // An index such as 3 dims all the buttons but leaves the panels as they are.
        var isKnown = index >= 0 && index < panels.Length;
        for (var i = 0; i < panels.Length; i++)
        {
            var light = i == index ? 1 : 0.78f;
            if (buttons[i] is { } button)
                SetButtonNormalColor(button, light, light, light, 1);
            if (isKnown)
                panels[i]?.GameObject.SetActive(i == index);
        }
        // Refreshed only after the loop, when the panel has been activated.
        if (isKnown)
            panels[index]?.RefreshUI();
    }

    private void Send()
    {
        DORNLogUtils.Debug(TAG, "sendLogButton onClick");
        if (DORNGlobalGameObject.ShareInstance()?.GetConsoleService() is not { } service)
            return;
        // Locked before the upload starts, so that a second click can't start another, and a
        // callback that comes at once still has the last word.
        Set(Sending, false);
        service.UploadLog(() => Set(SendLog, true));
    }

    private void Set(string text, bool isEnabled)
    {
        // The upload may end after the panel is gone, and its controls must then be left alone.
        if (IsDestroyed)
            return;
        sendLogText?.text = text;
        sendLogButton?.Interactable = isEnabled;
    }
}
