using System;
using System.IO;
using System.Security.Cryptography;
using System.Text;

namespace Brimhold.Realm.Services;

/// <summary>Keeps the players' pictures as files. Whoever has the key of one may see it. Open to all threads.</summary>
/// <param name="folder">null keeps nothing.</param>
public sealed class PictureStore(string? folder)
{
    private const int InvalidToken = 910, NoPicture = 1001;

    internal ServiceAnswer Take(ServiceRequest request)
    {
        if (MemberService.UserOfToken(request["sso_token"]) == null)
            return ServiceAnswer.Refusal(InvalidToken, "Nobody is logged in with this token");
        if (folder == null || request.Files.GetFile("picture") is not { } file)
            return ServiceAnswer.Refusal(NoPicture, "There is no picture");
        using var copy = new MemoryStream();
        file.CopyTo(copy);
        if (KindOf(copy.GetBuffer()) == null)
            return ServiceAnswer.Refusal(NoPicture, "That is no picture");
        var id = Guid.NewGuid().ToString("N");
        Directory.CreateDirectory(folder);
        File.WriteAllBytes(Path.Combine(folder, id), copy.ToArray());
        return ServiceAnswer.Data(new { resource_id = id, download_key = KeyOf(id), status = "Success" });
    }

    /// <summary>Always as large as it came.</summary>
    internal ServiceAnswer Show(ServiceRequest request)
    {
        var id = request["id"];
        // The key also vouches for the name of the file.
        if (folder == null || request["key"] != KeyOf(id) || !File.Exists(Path.Combine(folder, id)))
            return ServiceAnswer.OfStatus(404);
        var picture = File.ReadAllBytes(Path.Combine(folder, id));
        return new ServiceAnswer(200, "", KindOf(picture)!) { Bytes = picture };
    }

    internal static string KeyOf(string id) => Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(SampleGame.Key), Encoding.UTF8.GetBytes(id)));

    /// <summary>By the first bytes, since anybody can send anything.</summary>
    private static string? KindOf(ReadOnlySpan<byte> file) =>
        file.StartsWith((ReadOnlySpan<byte>)[0x89, (byte)'P', (byte)'N', (byte)'G']) ? "image/png"
        : file.StartsWith((ReadOnlySpan<byte>)[0xFF, 0xD8, 0xFF]) ? "image/jpeg"
        : file.StartsWith("GIF8"u8) ? "image/gif"
        : file.StartsWith("BM"u8) ? "image/bmp"
        : file.Length > 12 && file.StartsWith("RIFF"u8) && file[8..].StartsWith("WEBP"u8) ? "image/webp"
        : null;
}
