using System;
using System.Buffers.Binary;
using System.IO;
using System.Numerics;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Brimhold.Seal;

/// <summary>What seals one kind of the platform's configurations. The client opens it with the public half and can make no other.</summary>
/// <param name="PrivateKey">An RSA key of 2048 bits as PEM text.</param>
/// <param name="Key">Of the cipher.</param>
/// <param name="Start">Of the cipher, too.</param>
public sealed record SealingKeys(string PrivateKey, byte[] Key, byte[] Start)
{
    private const int Version = 1;

    public static SealingKeys Make()
    {
        using var rsa = RSA.Create(2048);
        return new SealingKeys(rsa.ExportPkcs8PrivateKeyPem(), RandomNumberGenerator.GetBytes(16), RandomNumberGenerator.GetBytes(16));
    }

    /// <summary>Takes the keys of the last time, or makes new ones and keeps them.</summary>
    public static SealingKeys Take(string path)
    {
        if (File.Exists(path))
            return JsonSerializer.Deserialize<SealingKeys>(File.ReadAllBytes(path))!;
        var made = Make();
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, JsonSerializer.Serialize(made));
        return made;
    }

    /// <summary>What the client needs: the public key, and the cipher's key and start, locked with the private one.</summary>
    public (string PublicKey, string Key, string Start) ForClient()
    {
        using var rsa = Open();
        return (Convert.ToBase64String(rsa.ExportSubjectPublicKeyInfo()), Lock(rsa, Key), Lock(rsa, Start));
    }

    /// <summary>A version, the signature with its length, and the text; enciphered.</summary>
    public string Seal(string json)
    {
        using var rsa = Open();
        byte[] body = Encoding.UTF8.GetBytes(json), signature = rsa.SignData(MD5.HashData(body), HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        var plain = new byte[8 + signature.Length + body.Length];
        BinaryPrimitives.WriteInt32BigEndian(plain, Version);
        BinaryPrimitives.WriteInt32BigEndian(plain.AsSpan(4), signature.Length);
        signature.CopyTo(plain, 8);
        body.CopyTo(plain, 8 + signature.Length);
        using var aes = Aes.Create();
        aes.Key = Key;
        return Convert.ToBase64String(aes.EncryptCbc(plain, Start));
    }

    private RSA Open()
    {
        var rsa = RSA.Create();
        rsa.ImportFromPem(PrivateKey);
        return rsa;
    }

    /// <summary>A signature over the secret itself and not over its hash, for which the runtime has no call.</summary>
    private static string Lock(RSA rsa, byte[] secret)
    {
        var parts = rsa.ExportParameters(includePrivateParameters: true);
        var block = new byte[parts.Modulus!.Length];
        block.AsSpan(2, block.Length - secret.Length - 3).Fill(0xFF);
        block[1] = 1;
        secret.CopyTo(block, block.Length - secret.Length);
        var locked = BigInteger.ModPow(Number(block), Number(parts.D!), Number(parts.Modulus)).ToByteArray(isUnsigned: true, isBigEndian: true);
        return Convert.ToBase64String([.. new byte[block.Length - locked.Length], .. locked]);
    }

    private static BigInteger Number(byte[] bytes) => new(bytes, isUnsigned: true, isBigEndian: true);
}
