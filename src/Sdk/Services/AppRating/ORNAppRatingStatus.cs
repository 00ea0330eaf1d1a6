using ORN.Base.Foundation.Helper;
using ORN.Foundation.Log;
using ORN.Modules.AppConf.VO;
using ORN.Modules.Internal.Wrapper;

namespace Brimhold.Sdk.Services;

public enum ORNAppRatingMode
{
    /// <summary>The game doesn't ask.</summary>
    Disable = 0,

    /// <summary>First whether the player likes the game, then for praise or for what he misses.</summary>
    Standard = 1,

    /// <summary>Only for stars in the store.</summary>
    Minimized = 2,

    /// <summary>There is no configuration yet.</summary>
    Unknown = 3,
}

public enum ORNInAppRatingStatus
{
    /// <summary>What the configuration says.</summary>
    Default = 0,
    Enable = 1,
    Disable = 2,
}

/// <summary>How players are asked, and whether the store's own dialog may do it.</summary>
public class ORNAppRatingStatus
{
    private const int UserCustomer = 100;

    private readonly PriorityValue<bool> inAppRatingEnableValue = new();
    private ORNAppRatingMode mode = ORNAppRatingMode.Unknown;

    public ORNAppRatingStatus() => inAppRatingEnableValue.SetNetworkValue(true);

    public ORNAppRatingMode GetMode() => mode;

    public bool IsInAppRatingEnable() => inAppRatingEnableValue.GetValue();

    public void UpdateAppConfig(ORNPrimaryAppConf configuration)
    {
        var configured = configuration.GetInAppRatingMode();
        mode = configured < 0 ? ORNAppRatingMode.Minimized : (ORNAppRatingMode)configured;
        inAppRatingEnableValue.SetNetworkValue(ModulesConfigWrapper.GetInAppRatingEnable(configuration.GetEnableGGPRating()));
    }

    /// <summary>The game's own choice outlives new configurations.</summary>
    public void SetInAppRatingStatus(ORNInAppRatingStatus status)
    {
        UniformLogger.Debug("ORNAppRatingStatus", $"SetInAppRatingStatus: {status}");
        if (status == ORNInAppRatingStatus.Default)
            inAppRatingEnableValue.RemoveValue(UserCustomer);
        else if (status is ORNInAppRatingStatus.Enable or ORNInAppRatingStatus.Disable)
            inAppRatingEnableValue.SetUserCustomerValue(status == ORNInAppRatingStatus.Enable);
    }
}
