using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

public delegate void VNVerificationPanelDelegate(ORNError error);

/// <summary>What the phone's page for players in Vietnam calls. So far nothing opens it.</summary>
public static class VNRealNameVerificationPanelAndroid
{
    public sealed class ORNVNVerificationPanelListenerAndroid(VNVerificationPanelDelegate? verificationPanelDelegate)
        : PageCloseProxy("com.orn.wrapper.sdk.realname.listener.ORNVNVerificationPanelListener", error => verificationPanelDelegate?.Invoke(error));

    public sealed class ORNVNRealNameVerificationDelegateAndroid()
        : PageTokenProxy("com.orn.wrapper.sdk.realname.ORNVNRealNameVerificationDelegate", "ORNSDK_VN_REALNAME_VERIFICATION");
}
