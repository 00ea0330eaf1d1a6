using System;
using Brimhold.Framework.Util;

namespace ORN.Base.Foundation.Helper;

/// <summary>Makes a key out of a seed, so that no key stands in the program as it is. What was enciphered with one pad needs the same again.</summary>
public sealed class SecretKeyHelper
{
    private const int Rotation = 5;

    /// <param name="key">An even number of hexadecimal digits, 64 at the most.</param>
    public string Mix(string key)
    {
        byte[] bytes = Convert.FromHexString(key), pad = Convert.FromHexString(ClientSettings.Get("SDK_KEY_PAD"));
        if (bytes.Length > pad.Length)
            throw new ArgumentException($"A seed of {key.Length} digits is too long for the key pad", nameof(key));
        for (var i = 0; i < bytes.Length; i++)
        {
            int high = (bytes[i] - Rotation) & 15, low = ((bytes[i] >> 4) - Rotation) & 15;
            bytes[i] = (byte)(((high << 4) | low) ^ pad[i]);
        }
        return Convert.ToHexStringLower(bytes);
    }
}
