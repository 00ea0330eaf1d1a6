/*
 * Shows a maintenance message with two buttons: one closes it and runs the callback given to Show,
 * the other opens the ticket panel through the bridge.
 */
using System;
using Brimhold.Engine;
using ORN.Bridge.Common;

namespace Plateform;

/// <summary>Tells why the servers are closed, and leads to the customer service.</summary>
public class MaintainTipDialog : Behaviour
{
    public Text? title;
    public Text? message;
    public Action? onDismiss;
    public Button? ok;
    public Button? ticket;

    public void Show(string titleText, string messageText, Action? onDismiss)
    {
        GameObject.SetActive(true);
        if (title)
            title.text = titleText;
        if (message)
            message.text = messageText;
        this.onDismiss = onDismiss;
    }

    protected override void Start()
    {
        GameObject.SetActive(false);
        ok?.Clicked.Add(Dismiss);
        ticket?.Clicked.Add(ShowCustomerService);
    }

    private void Dismiss()
    {
        // Hidden before the callback runs, so a callback that calls Show again leaves the dialog
        // visible.
        GameObject.SetActive(false);
        onDismiss?.Invoke();
    }

    /// <summary>
    /// The loading display goes once the bridge answers, whatever the answer is.
    /// </summary>
    private static void ShowCustomerService() =>
        ORNBridge.ExecuteCommonBridge("ornoperations://operations/show_ticket_service_panel", null, _ => ViewUtil.HideLoading());
}
