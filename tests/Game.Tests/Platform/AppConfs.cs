using System.Collections.Generic;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation;
using ORN.Modules.AppConf.Internal;
using ORN.Modules.AppConf.VO;

namespace Brimhold.Game.Tests.Platform;

/// <summary>Makes configurations as the platform would have sent them.</summary>
internal static class AppConfs
{
    /// <param name="time">When it came, in Unix seconds.</param>
    public static ORNPrimaryAppConf Of(string json, long time)
    {
        var document = JObject.Parse(json);
        document["ProtocolInfo"] = new JObject { ["version"] = "2" };
        var header = new HTTPIgnoreCaseHeader(new Dictionary<string, string> { ["x-orn-meta"] = $"1,1,2024-01-01,21,hold;t={time};ip=0" });
        return AppConfInternal.Create(header, document.ToString(), isBackUp: false).ToPrimaryAppConf();
    }
}
