using System;
using System.Collections;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Quarn.Runtime;

namespace Plateform;

/// <summary>
/// Takes the client from nothing to a player whom the platform knows. Stand-in: players on a desktop are guests, known by their machine.
/// </summary>
public class TivLoginBehaviour : Behaviour
{
    public static TivLoginBehaviour? self;

    private static readonly WaitSeconds BetweenAttempts = new(5);

    public void ReInitTivSDK() => InitFlowHelper.SharedInstance().InitORNSDK(Global.GetGameId(), QuickLogin);

    /// <summary>Stores who the player is and raises game message 3.</summary>
    public void QuickLogin()
    {
        if (!this)
            return;
        var game = TivGameProperty.Instance;
        game.SetZevId(GuestId(SystemInfo.DeviceId).ToString(CultureInfo.InvariantCulture));
        PlateformInterface.AnalyticsLogEvent("SDKStage_LOGIN", game.ZevId.ToString(CultureInfo.InvariantCulture));
        Log.Info("--ORN OnLoginSuccess");
        IGameRoot.Running?.RunInMainThreadSendSdkCallBack();
        IGameRoot.Running?.RunInMainThread(() => GameMessage.Instance.Raise(GameMessageDefine.MessageType.OnTivAppConfigLoaded, null));
    }

    protected override void Start()
    {
        self = this;
        ReInitTivSDK();
        StartRoutine(KeepAsking());
    }

    protected override void OnDestroy()
    {
        if (ReferenceEquals(self, this))
            self = null;
        TivGameProperty.Instance.ForgetAppConfigInfo();
    }

    /// <summary>Without an answer the game starts all the same, and the configuration is taken as soon as somebody answers.</summary>
    private static IEnumerator KeepAsking()
    {
        while (TivGameProperty.Instance.appConfigInfo == null)
            yield return null;
        while (GameAnnouncementsHelper.primaryAppConf == null)
        {
            yield return BetweenAttempts;
            GameMaintenanceHelper.ReloadAppConfig();
        }
    }

    /// <summary>A positive number that is always the same for the same machine.</summary>
    private static long GuestId(string device)
    {
        Span<byte> hash = stackalloc byte[32];
        SHA256.HashData(Encoding.UTF8.GetBytes(device), hash);
        return BitConverter.ToInt64(hash) & long.MaxValue;
    }
}
