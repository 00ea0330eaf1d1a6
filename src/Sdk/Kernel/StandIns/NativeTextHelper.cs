using Brimhold.Engine;
using Brimhold.Sdk.Foundation.Texts;
using ORN.Base.Foundation.UI.Framework;

namespace ORN.Core.Components;

/// <summary>Turns the texts of panels round.</summary>
public class NativeTextHelper : IORNNativeTextConverter
{
    public void ConvertChildrenToRtL(GameObject root) => NativeRTLHelper.ConvertChildrenToRtl(root);

    public void ConvertChildrenToLtR(GameObject root) => NativeRTLHelper.ConvertChildrenToLtr(root);
}
