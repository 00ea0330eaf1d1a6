using System;
using System.Security.Cryptography;
using ORN.Core;

namespace ORN.Foundation.Helpers;

public static class RandomHelper
{
    private const string LowerCaseAndDigits = "abcdefghijklmnopqrstuvwxyz0123456789";
    private const string LettersAndDigits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

    private const int BytesOfNumber = 16;

    /// <summary>From the system, which takes as long for this many as for a few.</summary>
    [ThreadStatic]
    private static byte[]? randomBytes;

    [ThreadStatic]
    private static int usedBytes;

    /// <summary>Any 32-bit number, each as likely as the others.</summary>
    public static uint RandomUint() => (uint)Random.Shared.NextInt64(1L << 32);

    /// <summary>32 hexadecimal digits that nobody can guess.</summary>
    public static string GenerateRandom128bitNumber()
    {
        if (randomBytes == null || usedBytes == randomBytes.Length)
            (randomBytes, usedBytes) = (RandomNumberGenerator.GetBytes(32 * BytesOfNumber), 0);
        usedBytes += BytesOfNumber;
        return Convert.ToHexStringLower(randomBytes.AsSpan(usedBytes - BytesOfNumber, BytesOfNumber));
    }

    public static string ByteArrayToString(byte[] bytes) => Convert.ToHexStringLower(bytes);

    /// <summary>Depends on the SDK's clock alone: the same within one millisecond.</summary>
    public static string GenerateRandom10BitString() =>
        new(new Random((int)ORNSDKContext.GetNowTimeStampMillisecond()).GetItems<char>(LettersAndDigits, 10));

    public static string GenerateRandomStringIncludeLowCaseAndNumber(int length) => new(Random.Shared.GetItems<char>(LowerCaseAndDigits, length));
}
