using System;
using System.Security.Cryptography;
using System.Text;

namespace Brimhold.Realm.Services;

/// <summary>How the sample's store proves that it has sold something.</summary>
public static class StoreSignature
{
    public static string Sign(string sold) =>
        Convert.ToBase64String(HMACSHA256.HashData(Encoding.UTF8.GetBytes(SampleGame.StoreKey), Encoding.UTF8.GetBytes(sold)));

    internal static bool Check(string sold, string signature) => signature == Sign(sold);
}
