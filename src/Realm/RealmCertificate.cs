using System;
using System.IO;
using System.Net;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Brimhold.Realm;

/// <summary>The realm's own certificate. It is made at the first start; nobody signs it and no system trusts it.</summary>
internal static class RealmCertificate
{
    private const string KeyFile = "certificate.pfx";

    public static X509Certificate2 Take(string folder)
    {
        var path = Path.Combine(folder, KeyFile);
        if (File.Exists(path))
        {
            try
            {
                var known = X509CertificateLoader.LoadPkcs12FromFile(path, null);
                if (known.NotAfter > DateTime.Now.AddDays(1))
                    return known;
            }
            catch (CryptographicException)
            {
                // Damaged: a new one takes its place.
            }
        }
        return Make(folder);
    }

    private static X509Certificate2 Make(string folder)
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        var request = new CertificateRequest("CN=Brimhold realm of this machine", key, HashAlgorithmName.SHA256);
        var names = new SubjectAlternativeNameBuilder();
        names.AddDnsName("localhost");
        names.AddIpAddress(IPAddress.Loopback);
        request.CertificateExtensions.Add(names.Build());
        using var made = request.CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddYears(10));
        var store = made.Export(X509ContentType.Pkcs12);
        Directory.CreateDirectory(folder);
        Write(Path.Combine(folder, KeyFile), store);
        return X509CertificateLoader.LoadPkcs12(store, null);
    }

    /// <summary>Readable for this user alone.</summary>
    private static void Write(string path, byte[] bytes)
    {
        File.Delete(path + ".new");
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var file = new FileStream(path + ".new", options))
            file.Write(bytes);
        File.Move(path + ".new", path, true);
    }
}
