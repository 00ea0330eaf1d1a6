using Brimhold.Engine;

namespace ORN.Foundation.Wrappers.Helpers;

public delegate void FetchWifiDelegate(string wifiName);

public delegate void NetworkChangedDelegate(int netType);

public static class NetworkHelperAndroid
{
    /// <summary>Hears about the phone's network, on a thread of the native side.</summary>
    public sealed class WifiHelperCallback(FetchWifiDelegate fetchWifi, NetworkChangedDelegate networkChanged)
        : JavaProxy("com.orn.wrapper.unity.NetworkCallback")
    {
        public void onFetchWifi(string wifiName) => fetchWifi(wifiName);
        public void onNetworkChanged(int netType) => networkChanged(netType);
    }
}
