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
    private static readonly WaitSeconds BetweenAttempts = new(5);

    /// <summary>Stores who the player is and raises game message 3.</summary>
    public void SignIn()
    {
        var game = TivGameProperty.Instance;
        game.GameId = Global.GetGameId();
        game.SetZevId(GuestId(SystemInfo.DeviceId).ToString(CultureInfo.InvariantCulture));
        PlateformInterface.AnalyticsLogEvent("SDKStage_LOGIN", game.ZevId.ToString(CultureInfo.InvariantCulture));
        Log.Info("--ORN OnLoginSuccess");
        IGameRoot.Running?.RunInMainThreadSendSdkCallBack();
        IGameRoot.Running?.RunInMainThread(() => GameMessage.Instance.Raise(GameMessageDefine.MessageType.OnTivAppConfigLoaded, null));
    }

    protected override void Start() => StartRoutine(Run());

    /// <summary>Without an answer the game starts all the same, and the configuration is taken as soon as somebody answers.</summary>
    private IEnumerator Run()
    {
        for (var attempt = 0; ; attempt++)
        {
            bool? arrived = null;
            GameMaintenanceHelper.Load(answer => arrived = answer);
            while (arrived == null)
                yield return null;
            if (attempt == 0)
            {
                PlateformInterface.AnalyticsLogEvent("SDKStage_APPCONF", "");
                if (arrived == false)
                    TivGameProperty.Instance.InitAppConfigInfo("");
                SignIn();
            }
            if (arrived == true)
                yield break;
            yield return BetweenAttempts;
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
