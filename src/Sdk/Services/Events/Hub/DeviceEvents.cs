/*
 * Builds the events that describe the device and decides when one is due. GenerateByCondition lets
 * ShouldGenerate judge the current value by a first-time flag, the time of the last Update and a
 * digest, which are kept in local storage. Generating stores neither time nor digest, so Update
 * has to follow, or the event comes up again at the next check. The detailed variant has its own
 * name and value but inherits the condition and its storage keys.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.ORNObject;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Modules.EventCollection.Internal.VO;
using ORN.Modules.Internal.Wrapper;

namespace ORN.Modules.EventCollection.Internal;

/// <summary>Describes the device, as a rule once a day and after a change.</summary>
public abstract class AbstractDeviceEvent(ORNConfiguration configuration)
{
    public abstract bool ShouldGenerate(ORNJObject value);

    /// <summary>The device is known as it is now.</summary>
    public abstract void Update();
    public abstract string EventNameValue();
    public abstract ORNJObject GetValue();

    /// <returns>null when there is nothing new</returns>
    public InternalEvent? GenerateByCondition() => ShouldGenerate(GetValue()) ? Generate() : null;

    /// <summary>
    /// Reads the value afresh, so GenerateByCondition gathers it twice: once to judge and once for
    /// the event.
    /// </summary>
    public InternalEvent Generate() => new(EventNameValue(), GetValue(), InternalEvent.Format);

    public string GetDeviceInfoMD5(ORNJObject value)
    {
        var data = ComponentManager.DataCenterCmpt();
        // The ids are appended so that a change in one of them alone also changes the digest and
        // makes the event due.
        return MD5Helper.GetMd5String(value.JObject!.ToSimpleString() + data.GetUIID() + DeviceInfoHelper.GetAdId() + data.GetUDID() + configuration.GameId);
    }
}

public class DeviceEvent(ORNConfiguration configuration) : AbstractDeviceEvent(configuration)
{
    protected const string Modules = "app_ornsdk_modules_integrated", Mac = "is_on_mac";
    private const string TAG = "DeviceEvent", Name = "sdk.device", DetailedName = "sdk.device.detailed";
    private const string HasBeenConsidered = "orn.sdk.payment.is.not.first.send.device.info";
    private const string SentAt = "orn.sdk.ec.device.event.last.send.timestamp", SentDigest = "orn.sdk.ec.device.event.info.md5";
    private const int Day = 86400;

    /// <summary>
    /// EventLevelFilter lets these names pass whatever their level, and DeviceEventTrigger has them
    /// sent at once, so a further device event must be named here to be treated alike. Null is not
    /// one.
    /// </summary>
    public static bool IsOne(string? eventName) => eventName is Name or DetailedName;

    public override string EventNameValue() => Name;

    public override ORNJObject GetValue()
    {
        var value = new ORNJObjectSafe();
        // If the SDK's description or the modules can't be gathered, the plain product text stands
        // in and the fields below are still added.
        try
        {
            value.Add("app_sdks_integrated", SDKMetaHelper.GetSDKMeta());
            AddModules(value);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, e.Message, e);
            value.Add("app_sdks_integrated", ORNSDKContext.Version.GenerateProduct());
        }
        value.Add("app_id", AppInfoHelper.GetPackageName());
        value.Add("app_store_id", AppInfoHelper.GetPackageName());
        value.Add("app_version_name", AppInfoHelper.GetAppVersionName());
        value.Add("device_model_name", DeviceInfoHelper.GetModel());
        value.Add("device_brand_name", DeviceInfoHelper.GetBrand());
        // Again, for when what stands before it couldn't be read.
        value.Add(Mac, IsOnMac());
        value.Add(ModulesConfigWrapper.GetECVersionNameKey(), ModulesConfigWrapper.GetECVersionNameValue());
        return value;
    }

    public override bool ShouldGenerate(ORNJObject value)
    {
        // Asking has a side effect: the first call sets the stored flag and says yes, whatever
        // becomes of the event. Later calls go by time and digest.
        if (!LocalStorage.ReadBoolean(HasBeenConsidered))
        {
            LocalStorage.WriteBoolean(HasBeenConsidered, true);
            return true;
        }
        // Due after more than a day, so at 86401 seconds but not at 86400, or else when the digest
        // differs. The digest is only computed within that day.
        return ORNSDKContext.GetNowTimeStamp() - LocalStorage.ReadLong(SentAt) > Day || GetDeviceInfoMD5(value) != LocalStorage.ReadString(SentDigest);
    }

    public override void Update()
    {
        // GetValue is virtual, so this keeps the digest of the class that was asked; the next
        // check matches it only if it comes from the same class.
        LocalStorage.WriteString(SentDigest, GetDeviceInfoMD5(GetValue()));
        LocalStorage.WriteLong(SentAt, ORNSDKContext.GetNowTimeStamp());
    }

    /// <summary>The versions of what the game was built with, as JSON; empty when nobody knows.</summary>
    public static string GetModulesVersionValue()
    {
        try
        {
            // Entries with an empty name or text are dropped, and line ends and tabs are removed:
            // a text named core that holds 1.2.0 and a newline gives the id core and the version
            // 1.2.0. The engine's own entry comes last.
            var modules = new JArray(BuiltIn.LoadTexts("ORNSDK/Version").Where(text => text.Name.Length > 0 && text.Text.Length > 0)
                .Select(text => Module(text.Name, text.Text.Replace("\n", "").Replace("\r", "").Replace("\t", "").Trim())))
            {
                Module(Application.EngineName.ToLowerInvariant(), Application.EngineVersion),
            };
            return modules.ToSimpleString();
        }
        catch (Exception e)
        {
            UniformLogger.Info(TAG, "The modules' versions can't be read: " + e);
            return "";
        }
    }

    protected static void AddModules(ORNJObjectSafe value)
    {
        value.Add(Modules, GetModulesVersionValue());
        value.Add(Mac, IsOnMac());
    }

    private static string IsOnMac() => DeviceInfoHelper.IsOnMac() ? "true" : "false";

    protected static string Detailed => DetailedName;

    private static JObject Module(string id, string version) => new() { ["id"] = id, ["version"] = version };
}

/// <summary>With all that the phone's side can find out.</summary>
public sealed class DeviceDetailedEvent(ORNConfiguration configuration) : DeviceEvent(configuration)
{
    public override string EventNameValue() => Detailed;

    public override ORNJObject GetValue()
    {
        // A failure ends here with an empty value, so it does not keep the event from being made.
        try
        {
            var value = new ORNJObjectSafe(SDKDeviceInfoHelper.GetDetail(ComponentManager.DataCenterCmpt().Configuration.AppStoreID ?? ""));
            AddModules(value);
            return value;
        }
        catch (Exception e)
        {
            UniformLogger.Warn("DeviceDetailedEvent", "GetValue Error : " + e.Message, e);
            return new ORNJObjectSafe();
        }
    }
}

public sealed class GameSessionEvent
{
    public InternalEvent Generate() => new("sdk.game.session.created", new ORNJObjectSafe(), InternalEvent.Format);
}
