using Brimhold.Framework.Util;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Error;
using ORN.Framework;
using ORN.Modules.GameActivities.CDKey;

namespace Brimhold.Sdk.Services;

/// <summary>Gifts for players, outside of the game itself.</summary>
public interface ORNGameActivities : IModuleBase
{
    ORNGameActivitiesCDKeyController GetCDKeyController();
}

public interface ORNGameActivitiesCDKeyController
{
    /// <summary>Asks for the gift behind a code. It goes to the player's present character.</summary>
    void Redeem(string code, ORNOnCDKeyRedeemCallback? callback);
}

/// <summary>One of the two comes for each code.</summary>
public interface ORNOnCDKeyRedeemCallback
{
    /// <summary>The publisher has decided, perhaps against it.</summary>
    void OnRedeemed(ORNRedeemedResult result);
    void OnFailure(ORNError error);
}

/// <inheritdoc cref="ORNGameActivities"/>
public class ORNGameActivitiesImpl : AbstractModuleBase, ORNGameActivities
{
    private ORNGameActivitiesCDKeyController? controllerInstance;

    public override void Destroy() => controllerInstance = null;

    public virtual ORNGameActivitiesCDKeyController GetCDKeyController() => controllerInstance ??= new ORNGameActivitiesCDKeyControllerImpl();
}

public class ORNGameActivitiesCDKeyControllerImpl : ORNGameActivitiesCDKeyController
{
    private readonly GameActivitiesGatewayService service = new();

    public void Redeem(string code, ORNOnCDKeyRedeemCallback? callback) => service.RedeemCDKey(code, ClientSettings.Get("SDK_REDEEM_SECRET"), GetGameDelegate(), callback);

    public ORNGameDelegate? GetGameDelegate() => ComponentManager.DataCenterCmpt().Configuration.GameDelegate;
}
