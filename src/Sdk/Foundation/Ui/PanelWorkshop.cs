/*
 * Builds a page of buttons, one group for each language, from which the SDK's panels can be opened
 * and looked at. Show makes the page when it is first needed and afterwards only switches it on or
 * off. A press hides the page and the developer panel, runs Prepare for the group's language, and
 * only then runs the action that opens the panel. The root object is asked for anew at each press,
 * through findRoot.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Core.Components.Engine;
using ORN.Core.Components.Session;
using ORN.Core.Components.VO;
using ORN.Debugger;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>A page of the developers' panel on which the panels of the SDK can be seen in every language. Those for accounts and agreements need the SDK to have been started.</summary>
public sealed class PanelWorkshop
{
    /// <summary>
    /// Code becomes part of the path to the packaged texts, so a new entry needs a strings resource
    /// under that code. Name is only displayed.
    /// </summary>
    private static readonly (string Code, string Name)[] languages = [("en", "English"), ("zh-Hans", "中文"), ("th", "ไทย"), ("ar", "العربية")];

    private readonly Func<GameObject> findRoot;
    private Canvas? page;

    /// <param name="findRoot">Where the panels are to be drawn.</param>
    public PanelWorkshop(Func<GameObject> findRoot) => this.findRoot = findRoot;

    /// <summary>Prepares the panels as the SDK's start does, with the texts that come with the program.</summary>
    public static void Prepare(GameObject root, string language)
    {
        UIFrameworkHelper.InitPre();
        // Each call makes its own PackagedTexts and hands it to OnInit below, so a later press can
        // bring another language.
        var parameters = new ComponentInitializationParameters { II18NCompatProxy = new PackagedTexts(language) };
        UIFrameworkHelper.InitComponent(parameters);
        ComponentManager.I18NCmpt().OnInit(ComponentManager.SharedInstance, parameters);
        ComponentManager.DataCenterCmpt().Configuration.WindowsWebViewPanelGameObject = MarloWindowsWebViewUI.PackagedTemplate;
        // The orientation is read at each call, and a square screen counts as portrait: 1080 by
        // 1080 gives true, 1920 wide by 1080 high gives false.
        ORNUIModuleManager.Instance
            .SetThemeProvider(new ORNDefaultThemeProviderFromResource(ORNThemeStyle.YellowG, portrait: Screen.Height >= Screen.Width))
            .SetResourceLoadMode(root, "")
            .CanHandleBackKey = true;
        // It hears the back key.
        ORNGlobalGameObject.GetInstance();
    }

    /// <param name="isShown">Whether the page can be seen now.</param>
    public void Show(bool isShown)
    {
        // The first call builds the page even when isShown is false; it is then hidden straight
        // away.
        if (!page)
            page = MakePage();
        page.GameObject.SetActive(isShown);
    }

    private Canvas MakePage()
    {
        var made = WidgetFactory.Screen("Platform panels", 32001);
        var list = WidgetFactory.ScrollView(made.Transform);
        WidgetFactory.Stretch(list, 20, 20, 20, 120);
        WidgetFactory.Button(list.Content!, "Debugger").Clicked.Add(() => DORNGlobalGameObject.Open());
        foreach ((var code, var name) in languages)
        {
            WidgetFactory.Label(list.Content!, BidiText.ToVisual(name));
            // The lists are walked while the page is built, but their actions wait for a press.
            // Each pass has its own code and show, so every button keeps the language and panel of
            // its row.
            foreach ((var what, var show) in Panels(name).Concat(AgreementPanelWorkshop.Panels(findRoot)).Concat(CompliancePanelWorkshop.Panels(findRoot)))
            {
                WidgetFactory.Button(list.Content!, what).Clicked.Add(() =>
                {
                    made.GameObject.SetActive(false);
                    PanelServices.Get<DeveloperPanel>().Hide();
                    // Must come before show(), because the actions look up their texts and build
                    // their panels from what is set here.
                    Prepare(findRoot(), code);
                    show();
                });
            }
        }
        return made;
    }

    /// <summary>
    /// The language here is the display name, not the code, and only the toast that answers the
    /// question uses it.
    /// </summary>
    private static IEnumerable<(string, Action)> Panels(string language)
    {
        // Runs inside the actions, so after Prepare, and may give null; the toast below turns that
        // into an empty text.
        string? Text(string key) => ORNBaseBehaviour.GetI18NString(key);
        yield return ("Error", () => ORNErrorDialogUtils.SharedInstance().ShowErrorDialog(Text("Common_Error_Label"), Text("Common_Operate_Fail"), "115401", false));
        yield return ("Question", () =>
        {
            var question = new ORNSimpleErrorDialogProvider { Title = Text("Common_TIp_Lable"), Message = Text("Common_Operate_Fail"), CanHandleBackKey = true };
            question.SetButtonAction(() => ORNUIFramework.Instance.ShowToast(language), () => { });
            ORNErrorDialogUtils.SharedInstance().ShowErrorDialog(question);
        });
        yield return ("Toast", () => ORNUIFramework.Instance.ShowToast(Text("Common_Operate_Fail") ?? ""));
        yield return ("Waiting", () =>
        {
            ORNCommonLoadingDialog.ShowDialog();
            // No work is going on that could end the waiting, so a timer task has to hide the
            // dialog.
            ComponentManager.EngineCmpt().TaskManager.AddTimerTask(ORNCommonLoadingDialog.HideDialog, 3);
        });
        // Accounts() is called inside the action, so the page can be built before the SDK has
        // started; the exception comes only at the press.
        yield return ("Account", () => Accounts().ShowProfileManagementPanel());
        yield return ("Other account", () => Accounts().ShowAccountSwitchPanel());
        yield return ("Expired login", () => Accounts().ShowReLoginPanel(ReloginType.Expire));
        foreach (var panel in RatingWorkshop.Panels())
            yield return panel;
        yield return ("Notices", () => ModulesManager.ShareInstance().GetPlatformTools().ShowRequestPostNotificationsPermissionUI(null));
        yield return ("Web page", () => WebviewDialogHelper.Show("https://pages.brimhold.example/pages/welcome", null, null, null, null, null, null, null, 0, 0, true));
    }

    /// <exception cref="InvalidOperationException">These panels work only once the SDK has been started.</exception>
    private static ORNAccountUIImpl Accounts()
    {
        if (ORNAccountModule.SharedInstance() is not { } module)
            throw new InvalidOperationException("The SDK hasn't been started");
        module.SetSupportedLoginTypes([ORNLoginType.ORNAccount, ORNLoginType.Guest]);
        var panels = ModulesManager.ShareInstance().GetAccountUI();
        // The keys are the same two login types that are set as supported above.
        panels.SetThirdAccountProfileDelegates(new()
        {
            [ORNLoginType.ORNAccount] = new ORNAccountProfileDelegateImpl(),
            [ORNLoginType.Guest] = new ORNDeviceAccountProfileDelegateImpl(),
        });
        return panels;
    }

    private sealed class PackagedTexts(string language) : II18NCompatProxy
    {
        /// <summary>
        /// Read once, when the object is made: "th" loads ORNSDK/i18n_YellowG/th/strings.
        /// </summary>
        private readonly ORNJObjectSafe texts = ORNJObjectSafe.Parse(BuiltIn.Load<TextAsset>($"ORNSDK/i18n_YellowG/{language}/strings")?.Text);

        public string? GetString(string key) => texts.GetValue<string>(key, null);

        public string CurrentLanguage() => language;
    }
}
