using ORN.Base.Foundation.Helper;

namespace ORN.Foundation.Helpers;

/// <summary>Shows damage on the way, and no more: there is no secret in it.</summary>
public class HTTPParamsSignWithMD5Helper : HTTPParamSignHelper
{
    protected override string Sign(string raw) => MD5Helper.GetMd5String(raw);
}
