using System;
using Brimhold.Engine;
using ORN.Core.Components.Session;
using ORN.Core.Error;

namespace Plateform;

/// <summary>Hears how the SDK's start goes on. Each call may be null.</summary>
[HiddenFromScripts]
public sealed class OnInitFlowListener
{
    /// <summary>With the configuration after <see cref="InitFlowHelper.Stage.APPCONF"/> and the session after <see cref="InitFlowHelper.Stage.LOGIN"/>.</summary>
    public Action<InitFlowHelper.Stage, object?>? onCompleteStage;
    public Action? onTotallyComplete;

    /// <summary>Without an error when nobody knows one.</summary>
    public Action<InitFlowHelper.Stage, ORNError?>? onFailed;

    /// <summary>The platform has no configuration, nor is one kept. Comes before the failure.</summary>
    public Action? onLoadGameDefaultConfig;

    // For the listener's owner; the start itself doesn't call them.
    public Action<ORNSession>? onSessionExpired;
    public Action? onAccountInvalidated;

    /// <summary>Hears nothing from now on.</summary>
    public void Destroy()
    {
        (onCompleteStage, onTotallyComplete, onFailed, onLoadGameDefaultConfig) = (null, null, null, null);
        (onSessionExpired, onAccountInvalidated) = (null, null);
    }
}
