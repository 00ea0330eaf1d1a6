using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Panels;

/// <summary>A short message on the panel. While one is there, others are dropped.</summary>
public class PlayerRelationshipToastBehaviour : Behaviour
{
    private const string TAG = "PlayerRelationshipToastBehaviour";
    private const float DEFAULT_INTERVAL = 2;

    private float timer = DEFAULT_INTERVAL;

    public event Action? Dismissed;

    /// <summary>In seconds.</summary>
    public float Duration { get; set; } = DEFAULT_INTERVAL;

    public void Show(string message)
    {
        if (GameObject.ActiveSelf)
            return;
        if (GameObject.FindBelow("ORN.PlayerRelationshipPanel.Toast.Text")?.GetComponent<Text>() is { } text)
            PanelParts.Write(text, message);
        else
            UniformLogger.Error(TAG, "Can't find text component.");
        timer = Duration;
        GameObject.SetActive(true);
    }

    protected override void FixedUpdate()
    {
        timer -= Time.FixedStep;
        if (timer >= 0)
            return;
        UniformLogger.Debug(TAG, "FixedUpdate destroy ");
        GameObject.SetActive(false);
        Dismissed?.Invoke();
    }
}
