using ORN.Base.Foundation.Helper;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Foundation.Helpers;

public sealed class HTTPParamsSignWithHmacMD5Helper(string key) : HTTPParamSignHelper
{
    protected override string Sign(string raw) => SignatureHelper.HamcMd5(raw, key);
}
