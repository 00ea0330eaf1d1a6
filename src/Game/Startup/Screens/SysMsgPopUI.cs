/*
 * Shows one message at a time on the start screens and passes the player's answer to callbacks.
 * Init labels the buttons and hides the box, Show stores what belongs to one message and picks its
 * buttons, and the click handlers run the stored callbacks. Each Show replaces the callbacks and
 * isCanClose of the message before, so nothing is queued.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>The launch screen's message: a text with one button, or with OK and Cancel.</summary>
public class SysMsgPopUI : Behaviour
{
    public Image? Background;
    public Text? Text_Title;
    public Text? Text_Message;
    public Text? Text_Ok;
    public Text? Text_Cancel;
    public Text? Text_Center;
    public Button? Button_Closed;
    public Button? Button_OK;
    public Button? Button_Cancel;
    public Button? Button_Center;
    public GameObject? Go_Content;

    private Action? callbackOk;
    private Action? callbackCancel;
    private Action? callbackClose;

    public bool isShow { get; private set; }

    /// <summary>
    /// Asked only by _onClickClose; OK and Cancel hide the box even when this is false.
    /// </summary>
    public bool isCanClose { get; private set; } = true;

    /// <param name="texts">The update scene's table; without it the labels stay as they are.</param>
    public void Init(Dictionary<string, string>? texts)
    {
        Close();
        Text_Message.SetText("");
        if (texts == null)
            return;
        Text_Title.SetText("");
        // The single button and OK share one word. A key that the table lacks leaves its label
        // empty.
        Text_Center.SetText(texts.GetValueOrDefault("context_2", ""));
        Text_Ok.SetText(texts.GetValueOrDefault("context_2", ""));
        Text_Cancel.SetText(texts.GetValueOrDefault("context_3", ""));
    }

    public void Show(
        string msg,
        Action? callback,
        string title = "",
        bool isOneButton = false,
        Action? callbackCancel = null,
        Action? callbackClose = null,
        bool isCanClose = true)
    {
        callbackOk = callback;
        this.callbackCancel = callbackCancel;
        this.callbackClose = callbackClose;
        this.isCanClose = isCanClose;
        Text_Title.SetText(title);
        Text_Message.SetText(msg);
        SetActive(Button_Center, isOneButton);
        SetActive(Button_OK, !isOneButton);
        SetActive(Button_Cancel, !isOneButton);
        SetVisible(true);
    }

    public void Close() => SetVisible(false);

    public void SetVisible(bool flag)
    {
        // Set before the object is activated, because Awake reads it and would otherwise hide a
        // box that has just been asked for.
        isShow = flag;
        GameObject.CustomSetActive(flag);
    }

    public void _onClickOk()
    {
        // Closed before the callback runs, so that a message which the callback itself shows stays
        // open.
        Close();
        callbackOk?.Invoke();
    }

    public void _onClickCancel()
    {
        callbackCancel?.Invoke();
        Close();
    }

    public void _onClickClose()
    {
        callbackClose?.Invoke();
        if (isCanClose)
            Close();
    }

    protected override void Awake() => SetVisible(isShow);

    /// <summary>
    /// Lets go of whatever the callbacks hold on to.
    /// </summary>
    protected override void OnDestroy() => callbackOk = callbackCancel = callbackClose = null;

    private static void SetActive(Button? button, bool active)
    {
        if (button != null)
            button.GameObject.CustomSetActive(active);
    }
}

/// <inheritdoc/>
public class OpenSysMsgPopUI : SysMsgPopUI;
