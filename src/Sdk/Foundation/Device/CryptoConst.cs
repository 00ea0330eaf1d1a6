namespace ORN.Foundation.Wrappers;

/// <summary>The names of two methods of the native crypto routine, in the form that it expects.</summary>
public static class CryptoConst
{
    public static readonly byte[] CGI_SIGN_V2 = "cgi_sign_v2"u8.ToArray();
    public static readonly byte[] STEGANOGRAPHY = "steganography"u8.ToArray();
}
