/*
 * Asks the platform whether a newer client is required or advised, and shows the panel only in
 * those cases. Init decides this and fills in the texts, and Awake ties the buttons to their
 * handlers. The player either leaves for the store, which quits the game, or goes on through the
 * callback given to Init, which receives bUpdate.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Plateform;

namespace Brimhold.Game.Startup;

/// <summary>Leads to the store when there is a newer client. The player may go on with the present one unless the new one is required.</summary>
public class UpdatePanelUI : Behaviour
{
    public RectTransform? RTran_MsgResource;
    public Text? Text_Title;
    public Text? Text_Message;
    public Text? Text_Ok;
    public Text? Text_Cancel;
    public Text? Text_Service;
    public Button? Button_Closed;
    public Button? Button_OK;
    public Button? Button_Cancel;
    public Button? Button_Service;

    /// <summary>Shown only for a required update.</summary>
    public GameObject? Go_Content;

    private Action<bool>? callbackGoOn;

    /// <summary>Handed back when the player goes on.</summary>
    public bool bUpdate;

    public void Init(Dictionary<string, string>? texts, Action<bool>? callback)
    {
        // Only a click runs the callback. When no update is due the panel is just hidden, and the
        // caller isn't told here.
        callbackGoOn = callback;
        var forced = PlateformInterface.IsForceUpdate();
        // A required update counts as due without asking IsUpdate. Its text also wins over that of
        // an advised one.
        var due = forced || PlateformInterface.IsUpdate();
        Text_Message.SetText(forced ? PlateformInterface.GetForceUpdateContent() : due ? PlateformInterface.GetUpdateContent() : "");
        if (due)
        {
            Go_Content.CustomSetActive(forced);
            Button_Cancel?.GameObject.CustomSetActive(!forced);
        }
        GameObject.CustomSetActive(due);
        // Without the table the labels stay as they are, but the message and the visibility are
        // already set.
        if (texts == null)
            return;
        Text_Title.SetText(texts.GetValueOrDefault("context_19", ""));
        Text_Ok.SetText(texts.GetValueOrDefault("context_20", ""));
        Text_Cancel.SetText(texts.GetValueOrDefault("context_21", ""));
        Text_Service.SetText(texts.GetValueOrDefault("context_22", ""));
    }

    public void SetIsUpdate(bool flag) => bUpdate = flag;

    public bool GetIsUpdate() => bUpdate;

    public void _onClickGoUpdate()
    {
        PlateformInterface.OpenUrl(PlateformInterface.GetShopUrl());
        Application.Quit();
    }

    /// <summary>
    /// Leaves the panel open; hiding it is up to the callback.
    /// </summary>
    public void _onClickSkipUpdate() => callbackGoOn?.Invoke(bUpdate);

    public void _onClickClose()
    {
        // Closing is no way round a required update: it quits, while an advised one lets the
        // player go on.
        if (PlateformInterface.IsForceUpdate())
            Application.Quit();
        else
            callbackGoOn?.Invoke(bUpdate);
    }

    public void _onClickShowTsh() => PlateformInterface.ShowTSH();

    protected override void Awake()
    {
        Button_OK?.Clicked.Add(_onClickGoUpdate);
        Button_Cancel?.Clicked.Add(_onClickSkipUpdate);
        Button_Closed?.Clicked.Add(_onClickClose);
        Button_Service?.Clicked.Add(_onClickShowTsh);
    }
}

/// <inheritdoc/>
public class OpenUpdatePanelUI : UpdatePanelUI;
