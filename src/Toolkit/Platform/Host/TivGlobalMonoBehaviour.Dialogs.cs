using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using Quarn.Runtime;
using Quarn.Runtime.Util;

namespace Plateform;

// The platform's open dialogs, and the notice that waits for the next login.
public partial class TivGlobalMonoBehaviour
{
    /// <summary>Why the player was sent back to the login: 0 his login has expired, 1 he logged in elsewhere, 2 he is banned.</summary>
    internal const string TivLoginSessionNullKey = "TivLoginSessionNullKey";

    /// <summary>What a banned player reads, as the scripts put it.</summary>
    internal const string BanWordsKey = "TivLoginBanWords";

    private readonly Stack<ORNBaseMonoBehaviour> commonMonoBehaviours = [];

    /// <summary>For a panel that takes itself off the stack when it goes.</summary>
    public class CommonBehaviourLifeCycle : ORNBehaviourLifeCycleInterface
    {
        public void OnPrepared()
        {
        }

        public void OnShow()
        {
        }

        public void OnDismiss() => ShareInstance()?.RemoveTopCommonMonoBehaviour();
    }

    public void AddCommonMonoBehaviour(ORNBaseMonoBehaviour dialog)
    {
        Log.Debug("Push commonMonoBehaviour:{0}", dialog.Name);
        commonMonoBehaviours.Push(dialog);
    }

    /// <summary>Closes the newest open dialog, or what is open above it. Dialogs that are gone are forgotten on the way.</summary>
    /// <returns>whether something was closed</returns>
    public bool RemoveTopCommonMonoBehaviour()
    {
        var result = false;
        while (commonMonoBehaviours.TryPeek(out var dialog))
        {
            if (!dialog || !dialog.GameObject.ActiveInHierarchy)
            {
                commonMonoBehaviours.Pop();
                continue;
            }
            if (result)
                break;
            if (!dialog.CanClose())
            {
                if (!dialog.HasChildDialog())
                    return false;
                dialog.Close();
                Log.Debug("commonMonoBehaviour.HasChildDialog():{0}", dialog.Name);
                return true;
            }
            // First, because closing may ask for the next one.
            commonMonoBehaviours.Pop();
            Log.Debug("commonMonoBehaviour:{0}", dialog.Name);
            dialog.Close();
            result = true;
        }
        return result;
    }

    /// <summary>Shows why the player was sent back to the login.</summary>
    /// <returns>whether there was something to show; the login then goes no further</returns>
    public bool OnSdkLoginSessionExpire()
    {
        if (!Preferences.Has(TivLoginSessionNullKey))
            return false;
        var type = Preferences.GetInt(TivLoginSessionNullKey);
        if (type is < 0 or > 2)
            return false;
        UserDataManager.DeleteKey(TivLoginSessionNullKey);
        return InitFlowHelper.SharedInstance().GameServerNotifySessionExpired(type);
    }

    /// <summary>The player has just logged in on a panel, so there is no need to send him there again. A ban he still has to hear of.</summary>
    internal static void ForgetExpiredLogin()
    {
        if (Preferences.Has(TivLoginSessionNullKey) && Preferences.GetInt(TivLoginSessionNullKey) is 0 or 1)
            UserDataManager.DeleteKey(TivLoginSessionNullKey);
    }
}
