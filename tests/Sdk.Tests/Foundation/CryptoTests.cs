/*
 * Checks the checksum, digest, cipher, key, escaping, signing and log masking helpers against
 * fixed expected texts or by a round trip. The tests share no state, so they can run in any order.
 * Where a result is random, as with RSA, the test decrypts it instead of comparing it. Plain opens
 * the signing helper so that the joined text can be read directly.
 */
using System;
using System.Collections.Generic;
using System.Security.Cryptography;
using System.Text;
using ORN.Base.Foundation;
using ORN.Base.Foundation.Helper;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation;

public class CryptoTests
{
    /// <summary>
    /// The sum is upper-case hex without leading zeros, hence seven digits in 376E6E7. Empty input
    /// leaves the register at FFFFFFFF, so nothing is inverted at the end.
    /// </summary>
    [Theory]
    [InlineData("123456789", "376E6E7")]
    [InlineData("abc", "9B73448C")]
    [InlineData("", "FFFFFFFF")]
    public void ChecksumsAreThoseOfTheServers(string text, string sum) => Assert.Equal(sum, CRC32Helper.GetCRC32(Encoding.ASCII.GetBytes(text)));

    [Fact]
    public void DigestsAreThoseOfTheStandards()
    {
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", MD5Helper.GetMd5String("abc"));
        // The text is hashed as ASCII here, so "ü" becomes "?" and both have one digest.
        Assert.Equal(MD5Helper.Md5AsHexString("?", true), MD5Helper.Md5AsHexString("ü", true));
        Assert.Equal("a9993e364706816aba3e25717850c26c9cd0d89d", SHA1Helper.MakeSHA1("abc"));
        Assert.Equal("74e6f7298a9c2d168935f58c001bad88", SignatureHelper.HamcMd5("", ""));
    }

    [Fact]
    public void AesReadsWhatItWroteAndGivesNothingForAWrongKey()
    {
        const string key = "0123456789abcdef";
        Assert.Equal("Grüße", AESHelper.AESDecrypt(AESHelper.AESEncrypt("Grüße", key), key));
        // The wrong key has a valid length, so the exception comes from decrypting and not from a
        // check of the key's size.
        Assert.ThrowsAny<CryptographicException>(() => AESHelper.AESDecrypt(AESHelper.AESEncrypt("Grüße", key), "0123456789abcde!"));
        // Fifteen bytes are less than one AES block of sixteen; this gives an empty result instead
        // of an exception.
        Assert.Empty(AESHelper.AESDecrypt(new byte[15], new byte[16], new byte[16]));
    }

    [Fact]
    public void KeysComeFromSeeds()
    {
        // For "1000" the digits go back modulo 16, 1 to c and 0 to b, and c lands in second place:
        // bcbb. XOR with 7b1f gives c7a4.
        var keys = new SecretKeyHelper();
        // The first bytes of the pad are 7b and 1f; the digits change places and go five steps back.
        Assert.Equal($"{(0xb ^ 7):x}{(0xc ^ 0xb):x}{(0xb ^ 1):x}{(0xb ^ 0xf):x}", keys.Mix("1000"));
        Assert.Equal(64, keys.Mix(new string('a', 64)).Length);
        Assert.Equal("", keys.Mix(""));
        Assert.Throws<ArgumentException>(() => keys.Mix(new string('a', 66)));
    }

    [Fact]
    public void EscapingKeepsToItsSets()
    {
        Assert.Equal("a%20b%2bc%c3%bc-_.~*", URLEncodeHelper.EscapeData("a b+cü-_.~*"));
        // Hex digits are lower-case unless the second argument is true.
        Assert.Equal("%2B", URLEncodeHelper.EscapeData("+", true));
        // With false the colon stays and a space becomes %20; with true the colon is escaped and a
        // space becomes a plus.
        Assert.Equal("a%20b:%2f%2b", URLEncodeHelper.EscapeURL("a b:/+", false));
        Assert.Equal("a+b%3a", URLEncodeHelper.EscapeURL("a b:", true));
        Assert.Equal("", URLPercentEncoder.Encode(""));
    }

    /// <summary>
    /// Returns the joined text unhashed, so that order and escaping show in the result.
    /// </summary>
    private sealed class Plain : HTTPParamSignHelper
    {
        protected override string Sign(string raw) => raw;
    }

    [Fact]
    public void ParametersAreSignedInTheOrderOfTheirNames()
    {
        // Inserted out of order on purpose: sorting puts "a" before "ab" before "b". A null value
        // is signed as an empty one.
        var parameters = new Dictionary<string, string?> { ["b"] = "x y", ["a"] = null, ["ab"] = "1" };
        Assert.Equal("a=&ab=1&b=x%20y", new Plain().SignByOrderAsc(parameters, true));
        Assert.Equal("a=&ab=1&b=x y", new Plain().SignByOrderAsc(parameters, false));
    }

    [Fact]
    public void RsaIsReadByTheKeysOwner()
    {
        using var owner = RSA.Create(2048);
        var key = Convert.ToBase64String(owner.ExportSubjectPublicKeyInfo());
        foreach (var oaep in (bool[])[true, false])
        {
            var secret = Convert.FromBase64String(RSAHelper.Encrypt("for you", key, oaep));
            // Decrypting with the other padding would fail, so this also proves that the flag
            // chose the right one.
            Assert.Equal("for you", Encoding.UTF8.GetString(owner.Decrypt(secret, oaep ? RSAEncryptionPadding.OaepSHA1 : RSAEncryptionPadding.Pkcs1)));
        }
    }

    [Fact]
    public void LogsHoldNoSecrets()
    {
        Assert.Equal("/a?access_token=******&n=1&code=******#token=******", LogMask.Address("/a?access_token=abc&n=1&code=5#token=abc"));
        // A secret's value is replaced whole, even an object. JSON and addresses held inside
        // strings are searched too, and the inner JSON is escaped again.
        Assert.Equal("""{"n":1,"sso_token":"******","in":[{"Key":"******","text":"{\"sign\":\"******\",\"b\":2}"}],"url":"https://h/?token=******"}""",
            LogMask.Body("""{"n":1,"sso_token":{"token":"t"},"in":[{"Key":"k","text":"{\"sign\":\"s\",\"b\":2}"}],"url":"https://h/?token=t"}"""));
        // A body that is not JSON is reduced to its length.
        Assert.Equal("(9 characters)", LogMask.Body("token=abc"));
        Assert.Equal("/a?next=/b?token=******&x=1%202", LogMask.Address("/a?next=%2Fb%3Ftoken%3Dabc&x=1%202"));
        Assert.Equal("""payload:{"token":"******"}""", LogMask.Pairs(new Dictionary<string, string> { ["payload"] = """{"token":"t"}""" }));
        Assert.Equal("a ****** b", SensitiveHelper.Process("a 0123456789abcdef0123456789ABCDEF b"));
        // A key of six characters would be shown whole, so it is masked entirely; the seventh
        // makes the last six visible.
        Assert.Equal(("******234567", "******"), (SensitiveHelper.KeepLastSixKey("1234567"), SensitiveHelper.KeepLastSixKey("123456")));
    }
}
