using System;
using System.IO;
using System.Linq;
using System.Numerics;
using System.Security.Cryptography;

namespace ORN.Core.Configuration;

/// <summary>Opens with a public key what its private key has locked: a secret that only the holder of the private key could have chosen.</summary>
internal static class RSAPublicKeyDecrypt
{
    private const int BlockSize = 256;

    /// <param name="text">The key's X.509 form in Base64.</param>
    public static RSA PublicKeyFromString(string text)
    {
        var rsa = RSA.Create();
        rsa.ImportSubjectPublicKeyInfo(Convert.FromBase64String(text), out _);
        return rsa;
    }

    /// <summary>The runtime offers no such operation, because for secrets that nobody else may read it would be the wrong one.</summary>
    public static byte[] Decrypt(string text, RSA key)
    {
        var parts = key.ExportParameters(includePrivateParameters: false);
        BigInteger exponent = new(parts.Exponent, isUnsigned: true, isBigEndian: true), modulus = new(parts.Modulus, isUnsigned: true, isBigEndian: true);
        using var result = new MemoryStream();
        foreach (var block in Convert.FromBase64String(text).Chunk(BlockSize))
        {
            var opened = BigInteger.ModPow(new BigInteger(block, isUnsigned: true, isBigEndian: true), exponent, modulus).ToByteArray(isUnsigned: true, isBigEndian: true);
            // Before the data stand a one, filling and a zero.
            var zero = Array.IndexOf(opened, (byte)0);
            if (zero >= 0)
                result.Write(opened, zero + 1, opened.Length - zero - 1);
        }
        return result.ToArray();
    }
}
