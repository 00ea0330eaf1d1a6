using System;
using System.Collections.Generic;
using System.Linq;
using System.Text;
using Brimhold.Framework.Util;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;
using ORN.Modules.Internal.Wrapper;

namespace ORN.Core.Configuration;

/// <summary>
/// The settings that the publisher has packaged for a family of games. What a bad configuration doesn't tell stays empty; only
/// <see cref="Entity"/> can be missing.
/// </summary>
public class ORNFamilyProfile
{
    private const string TAG = "ORNFamilyProfile";

    public MetaProfile Meta { get; } = new();
    public FamilyInfo? Entity { get; private set; }
    public SystemProfile System { get; } = new();
    public ModuleProfile Module { get; } = new();
    public IOSProfile IOS { get; } = new();

    public void InitFromJson(string contents)
    {
        try
        {
            var root = JsonText.ParseObject(contents);
            if (UniformLogger.IsEnable())
                UniformLogger.Info(TAG, "family:" + LogMask.Body(contents));
            ORNDebuggerConfigManager.ShareInstance().SetTomlConfig(contents);
            Meta.Version = (string?)root["_"]?["version"];
            UniformLogger.Info(TAG, "Version:" + Meta.Version);
            if (Meta.Version != "1")
                throw new FormatException("Invalid family configuration version: " + Meta.Version);
            ParseVersionOne(root);
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, "Cannot parse family configuration: " + e.Message, e);
        }
    }

    private void ParseVersionOne(JObject root)
    {
        var family = Section(root, "family");
        var domain = family["domain"];
        Entity = new FamilyInfo
        {
            Alias = (string?)family["id_alias"],
            Domain = new DomainConfig((string?)domain?["general"], (string?)domain?["web"], (string?)domain?["statics"]),
        };
        UniformLogger.Debug(TAG, "id_alias:" + Entity.Alias);
        var apis = Section(root, "system")["apis"] ?? new JObject();
        System.APIGateway.Prefixes = ModuleProfile.ReadTexts(apis["prefixes"]);
        System.APIGateway.SecretKeys = (apis["secret_key"] as JObject ?? []).Properties().ToDictionary(key => key.Name, key => key.Value.ToString());
        Module.Parse(Section(root, "module"));
        IOS.AppStoreID = (string?)root["ios"]?["app_store_id"];
    }

    private static JObject Section(JObject root, string name) => root[name] as JObject ?? throw new FormatException($"There is no \"{name}\"");

    public sealed class MetaProfile
    {
        public string? Version { get; internal set; }
    }

    public sealed class FamilyInfo
    {
        public string? Alias { get; internal init; }
        public DomainConfig Domain { get; internal init; }
    }

    /// <summary>Where the services, the web pages and the files of the family are.</summary>
    public readonly record struct DomainConfig(string? General, string? Web, string? Statics)
    {
        /// <summary>Whether the host is one of the family's own.</summary>
        public bool Has(string host) => Array.Exists([General, Web, Statics],
            domain => !string.IsNullOrEmpty(domain) && ("." + host).EndsWith("." + domain, StringComparison.OrdinalIgnoreCase));
    }

    public sealed class SystemProfile
    {
        public APIGatewayProfile APIGateway { get; } = new();
    }

    public sealed class APIGatewayProfile
    {
        /// <summary>Addresses with <c>{0}</c> in place of the general domain.</summary>
        public string[]? Prefixes { get; internal set; }

        internal Dictionary<string, string> SecretKeys { private get; set; } = [];

        public string GetSecretKey() => SecretKeys.GetValueOrDefault(ModulesConfigWrapper.GetConfTomlSecretKey(), "");
    }

    public sealed class IOSProfile
    {
        public string? AppStoreID { get; internal set; }
    }
}

/// <summary>The part of the packaged settings that belongs to single features. One that can't be read doesn't cost the others theirs.</summary>
public sealed class ModuleProfile
{
    private const string TAG = "ORNFamilyProfile";

    public AppConfProfile AppConf { get; } = new();
    public AccountProfile Account { get; } = new();
    public PaymentProfile Payment { get; } = new();
    public EventCollectionProfile EventCollection { get; } = new();
    public AgreementProfile AgreementSigningProfile { get; } = new();

    internal void Parse(JObject module)
    {
        AppConf.Prefixes = ReadTexts(module["appconf"]?["prefixes"]);
        Try("Account.ParseJson", () => Account.GuestLoginModel = ReadLoginModel(module["account"]));
        if (module["payment"] is { } payment)
            Try("Payment.ParseJson", () => Payment.Mock.WalletID = (string?)payment["mock"]?["wallet_id"]);
        if (module["event_collection"] is { } events)
            Try("Parse EventCollectionProfile", () => EventCollection.Parse(events));
        if (module["agreement_signing"]?["android"] is JObject agreements)
        {
            Try("AgreementSigningProfile ParseJson", () =>
            {
                if (!agreements.IsNull("dps"))
                    AgreementSigningProfile.AgreementSigningDPS.DPS = [.. agreements["dps"]!.Select(item => item.ToString()).Where(text => text.Length > 0)];
            });
        }
        else
            UniformLogger.Warn(TAG, "agreement_signing is null");
    }

    /// <summary>At the program's start the JSON library's own reading of types would cost more than all the rest.</summary>
    internal static string[]? ReadTexts(JToken? array) => array?.Select(item => item.ToString()).ToArray();

    /// <summary>The document counts the models in another order than the program.</summary>
    private static ORNGuestLoginModel ReadLoginModel(JToken? account)
    {
        if (account == null)
            UniformLogger.Warn(TAG, "Account.ParseJson error : not find key - account");
        var key = ModulesConfigWrapper.GetConfTomlLoginModelKey();
        var value = (int?)account?["login_model"]?[key];
        UniformLogger.Info(TAG, $"guestLoginModelValue {key}:{value}");
        return value switch
        {
            0 => ORNGuestLoginModel.SELECT_LOGIN_MODEL,
            1 => ORNGuestLoginModel.SELECT_LOGIN_BACKWARD_COMPATIBILITY_MODEL,
            _ => ORNGuestLoginModel.DEVICE_LOGIN_MODEL,
        };
    }

    private static void Try(string what, Action parse)
    {
        try
        {
            parse();
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, what, e);
        }
    }

    public sealed class AppConfProfile
    {
        public string[]? Prefixes { get; internal set; }
    }

    public sealed class AccountProfile
    {
        public ORNGuestLoginModel GuestLoginModel { get; internal set; }
    }

    public sealed class PaymentProfile
    {
        public MockProfile Mock { get; } = new();
    }

    public sealed class MockProfile
    {
        public string? WalletID { get; internal set; } = "";
    }

    public sealed class EventCollectionProfile
    {
        public string? AccessKeyID { get; private set; }
        public string? SecretKey { get; private set; }
        public string? Region { get; private set; }
        public string? Stream { get; private set; }

        internal void Parse(JToken events)
        {
            AccessKeyID = Decipher((string?)events["access_key_id"]);
            SecretKey = Decipher((string?)events["secret_key"]);
            Region = (string?)events["region"];
            Stream = (string?)events["stream_name"];
        }

        private static string Decipher(string? text)
        {
            byte[] key = Encoding.UTF8.GetBytes(ClientSettings.Get("SDK_EVENTS_KEY")), iv = Encoding.UTF8.GetBytes(ClientSettings.Get("SDK_EVENTS_IV"));
            return Encoding.UTF8.GetString(AESHelper.AESDecrypt(Convert.FromBase64String(text ?? ""), key, iv));
        }
    }

    public sealed class AgreementProfile
    {
        public AgreementSigningDPS AgreementSigningDPS { get; } = new();
    }

    public sealed class AgreementSigningDPS
    {
        public List<string>? DPS { get; internal set; }

        public string GetDPSString() => string.Join(',', DPS ?? []);
    }
}
