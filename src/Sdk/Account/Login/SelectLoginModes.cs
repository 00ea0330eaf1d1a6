using System;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Has the player choose how to log in.</summary>
public class QuickLoginFlowSelectLoginMode(ORNSession sessionFromLocal) : BaseQuickLoginFlow(sessionFromLocal)
{
    public EnterLoginSelectFlowListener? EnterLoginSelectFlowListener { get; set; }

    public override void Login() => Choose(false);

    protected void Choose(bool isSupportGuestLogin) =>
        new SelectLoginModel { IsSupportGuestLogin = isSupportGuestLogin, EnterLoginSelectFlowListener = EnterLoginSelectFlowListener }.Login(HandleLoginResult);

    public class SelectLoginModel
    {
        public bool IsSupportGuestLogin { get; set; }
        public EnterLoginSelectFlowListener? EnterLoginSelectFlowListener { get; set; }

        /// <summary>Without a listener nothing happens.</summary>
        public void Login(ORNAccountLoginDelegate callback)
        {
            if (EnterLoginSelectFlowListener == null)
                UniformLogger.Error("SelectLoginModel", "enterLoginSelectFlowListener is null");
            else
                EnterLoginSelectFlowListener.OnPreparing(new ORNPreparingLoginScene(ComponentManager.DataCenterCmpt().Configuration, callback), IsSupportGuestLogin);
        }
    }
}

/// <summary>Offers this device's account only to those who have one from earlier versions.</summary>
public class QuickLoginFlowBackwardCompatibilityMode(ORNSession sessionFromLocal) : QuickLoginFlowSelectLoginMode(sessionFromLocal)
{
    private const string TAG = "QuickLoginFlowBackwardCompatibilityModel";

    public override void Login() => CheckDeviceHasBindUserID(state =>
    {
        var isSupportDeviceLogin = state == ORNDeviceUserIDState.HAS;
        UniformLogger.Debug(TAG, $"QuickLogin isSupportDeviceLogin: {isSupportDeviceLogin}");
        Choose(isSupportDeviceLogin);
    });

    public void CheckDeviceHasBindUserID(Action<ORNDeviceUserIDState> action)
    {
        var storage = new AccountStorage();
        if (storage.GetCachedDeviceUserIdState() is not ORNDeviceUserIDState.NOT_EXSIT and var known)
        {
            action(known);
            return;
        }
        UniformLogger.Debug(TAG, "CheckDeviceHasBindUserID from network.");
        var task = new CheckDeviceHasBindTask();
        // It keeps what it learns.
        task.SetCheckAccountBindStateDelegate((_, _) => action(storage.GetCachedDeviceUserIdState()));
        task.CheckHasBind();
    }
}
