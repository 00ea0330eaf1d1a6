using ORN.Base.Foundation.UI.Framework;

namespace ORN.Core.Components.VO;

/// <summary>What the components get when the SDK starts.</summary>
public class ComponentInitializationParameters
{
    public II18NCompatProxy? II18NCompatProxy { get; set; }
}
