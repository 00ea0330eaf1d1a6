using System;
using System.IO;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using Quarn.Runtime.Driving.Encrypt;
using Quarn.Runtime.Util;
using Xunit;

namespace Brimhold.Framework.Tests.Util;

public class CryptoTests
{
    [Fact]
    public void Digests()
    {
        var abc = "abc"u8.ToArray();
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", CryptoUtils.MD5Encrypt("abc"));
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", CryptoUtils.MD5Encrypt(new MemoryStream(abc)));
        Assert.Equal("3cd24fb0d6963f7d", CryptoUtils.MD5Encrypt16("abc"));
        Assert.Equal("a9993e364706816aba3e25717850c26c9cd0d89d", CryptoUtils.SHA1Encrypt(abc));
    }

    [Theory]
    [InlineData("Key", "Plaintext", "BBF316E8D940AF0AD3")]
    [InlineData("Wiki", "pedia", "1021BF0420")]
    public void Rc4GivesTheKnownBytesInPiecesToo(string key, string text, string expected)
    {
        Assert.Equal(expected, Convert.ToHexString(Convert.FromBase64String(CryptoUtils.RC4Encrypt(key, text))));
        Assert.Equal(text, CryptoUtils.RC4Decrypt(key, CryptoUtils.RC4Encrypt(key, text)));
        var bytes = Encoding.UTF8.GetBytes(text);
        var stream = new RC4Crypto(Encoding.UTF8.GetBytes(key));
        byte[] first = bytes[..2], rest = [0, .. bytes[2..]];
        stream.Output(first, 0);
        stream.Output(rest, 1);
        Assert.Equal(expected, Convert.ToHexString([.. first, .. rest.Skip(1)]));
        Assert.Throws<ArgumentException>(() => CryptoUtils.RC4Encrypt("", text));
    }

    [Fact]
    public void Des()
    {
        // The known answers come from OpenSSL.
        Assert.Equal("5EizsSTcH9ad8HS7MdRalQ==", CryptoUtils.DESEncrypt("Brimhold", "12345678 and more", "12345678"));
        Assert.Equal("Brimhold", CryptoUtils.DESDecrypt(CryptoUtils.DESEncrypt("Brimhold", "12345678"), "12345678"));
        Assert.Null(CryptoUtils.DESDecrypt("?", "12345678"));
        Assert.Throws<CryptographicException>(() => CryptoUtils.DESDecrypt("AAAA", "12345678"));
        Assert.Throws<ArgumentOutOfRangeException>(() => CryptoUtils.DESEncrypt("a", "short"));

        const string key = "0123456789abcdefABCDEFGH";
        Assert.Equal("Brimhold", CryptoUtils.DES3Decrypt(CryptoUtils.DES3Encrypt("Brimhold", key), key));
        Assert.Equal("", CryptoUtils.DES3Decrypt("?", key) + CryptoUtils.DES3Decrypt("AAAA", key) + CryptoUtils.DES3Decrypt("AAAA", "short"));
    }

    [Fact]
    public void AesTakesWholeKeysOnlyAndTheClientHasOne()
    {
        var aes = new AESEncryptData();
        var secret = aes.Encrypt("text ä", "0123456789abcdef");
        Assert.Equal("MxnWNbbA/mSEmxHBggfLeQ==", secret);
        Assert.Equal("text ä", aes.Decrypt(secret!, "0123456789abcdef"));
        Assert.Null(aes.Encrypt("text", "0123456789abcde"));
        Assert.Null(aes.Decrypt(secret!, "0123456789abcde"));
        Assert.Throws<FormatException>(() => aes.Decrypt("?", "0123456789abcdef"));

        secret = EncryptDataHlper.EncryptData("text ä");
        Assert.Equal("text ä", EncryptDataHlper.DecryptData(secret!));
        Assert.Equal(secret, aes.Encrypt("text ä", "Moss.QRuntimeKt\0"));
    }
}
