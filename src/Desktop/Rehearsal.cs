using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Sdk.Payment;
using ORN.Core.Configuration;
using Plateform;

namespace Brimhold.Desktop;

/// <summary>
/// Code is slow the first time, when its types are looked up and compiled. What the main thread is about to do for the first time
/// is done here before, on another thread and with nothing at stake.
/// </summary>
internal static class Rehearsal
{
    /// <summary>In the order in which the start comes to it.</summary>
    public static void Begin()
    {
        var packaged = BuiltIn.Load<TextAsset>(new ORNConfigurationLoader().ConfigPath)?.Text;
        Task.Run(() =>
        {
            if (packaged != null)
                new ORNConfigurationLoader().CreateFromCypher(packaged);
            JsonMap.FromJson<AppConfigInfo>(JsonMap.ToJson(new AppConfigInfo { LoginServer = [new()], ServerList = [new()] }));
            ORNGameItem.CreateList("""[{"id":"","name":"","point":0,"price_usd":0.5,"present_list":[{"point":0,"percent":0}],"price_cfg":{"EUR":""}}]""");
        });
    }
}
