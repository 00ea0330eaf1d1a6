/*
 * Computes a keyed hash of a text in managed code, with the same helper on every platform and no
 * activator involved.
 */
using System;
using System.Security.Cryptography;
using System.Text;

namespace ORN.Foundation.Wrappers.Helpers;

public interface ISignatureHelper
{
    string HamcMd5(string data, string key);
}

public static class SignatureHelper
{
    private static readonly ISignatureHelper signatureHelperInstance = new SignatureHelperEditor();

    /// <summary>HMAC-MD5 over the texts' UTF-8 bytes, in lower case.</summary>
    public static string HamcMd5(string data, string key) => signatureHelperInstance.HamcMd5(data, key);
}

public sealed class SignatureHelperEditor : ISignatureHelper
{
    /// <summary>
    /// HashData takes the key first, the reverse of this method's order. The 16 bytes of the hash
    /// always become 32 hex digits.
    /// </summary>
    public string HamcMd5(string data, string key) =>
        Convert.ToHexStringLower(HMACMD5.HashData(Encoding.UTF8.GetBytes(key), Encoding.UTF8.GetBytes(data)));
}
