using System;
using System.IO;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using System.Threading;
using Brimhold.Formats;

namespace Brimhold.Realm.Services;

/// <summary>Keeps the players' pictures as files, a few of each. Whoever has the key of one may see it. Open to all threads.</summary>
public sealed class PictureStore(string folder)
{
    private const int NoPicture = 1001, NoRoom = 1002;
    private const int MostOfOne = 30;
    private const long MostBytes = 2L << 30;

    private readonly Lock gate = new();

    internal ServiceAnswer Take(ServiceRequest request)
    {
        if (request.User is not { } user)
            return ServiceAnswer.NotLoggedIn;
        if (request.Files.GetFile("picture") is not { } file)
            return ServiceAnswer.Refusal(NoPicture, "There is no picture");
        using var copy = new MemoryStream();
        file.CopyTo(copy);
        if (KindOf(copy.GetBuffer()) == null)
            return ServiceAnswer.Refusal(NoPicture, "That is no picture");
        // The name tells whose it is.
        var id = $"{user}-{Guid.NewGuid():N}";
        lock (gate)
        {
            if (!MakeRoom(user))
                return ServiceAnswer.Refusal(NoRoom, "There is no room for more pictures");
            WholeFile.Write(Path.Combine(folder, id), copy.WriteTo);
        }
        return ServiceAnswer.Data(new { resource_id = id, download_key = KeyOf(id), status = "Success" });
    }

    /// <summary>Always as large as it came.</summary>
    internal ServiceAnswer Show(ServiceRequest request)
    {
        var id = request["id"];
        // Clients can make keys, too, so the key doesn't vouch for what the name may lead to.
        if (request["key"] != KeyOf(id) || !id.All(letter => char.IsAsciiLetterOrDigit(letter) || letter == '-') || !File.Exists(Path.Combine(folder, id)))
            return ServiceAnswer.OfStatus(404);
        var picture = File.ReadAllBytes(Path.Combine(folder, id));
        return KindOf(picture) is { } kind ? new ServiceAnswer(200, "", kind) { Bytes = picture } : ServiceAnswer.OfStatus(404);
    }

    /// <summary>Whether this player has stored the picture.</summary>
    internal static bool IsOf(string user, string id, string key) => user.Length > 0 && id.StartsWith(user + "-", StringComparison.Ordinal) && key == KeyOf(id);

    internal static string KeyOf(string id) => Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(SampleGame.Key), Encoding.UTF8.GetBytes(id)));

    /// <summary>The player's oldest pictures make way for his next one.</summary>
    private bool MakeRoom(string user)
    {
        var files = Directory.CreateDirectory(folder).GetFiles();
        foreach (var old in files.Where(file => file.Name.StartsWith(user + "-", StringComparison.Ordinal)).OrderByDescending(file => file.LastWriteTimeUtc).Skip(MostOfOne - 1))
            old.Delete();
        return files.Sum(file => file.Length) < MostBytes;
    }

    /// <summary>By the first bytes, since anybody can send anything.</summary>
    private static string? KindOf(ReadOnlySpan<byte> file) =>
        file.StartsWith((ReadOnlySpan<byte>)[0x89, (byte)'P', (byte)'N', (byte)'G']) ? "image/png"
        : file.StartsWith((ReadOnlySpan<byte>)[0xFF, 0xD8, 0xFF]) ? "image/jpeg"
        : file.StartsWith("GIF8"u8) ? "image/gif"
        : file.StartsWith("BM"u8) ? "image/bmp"
        : file.Length > 12 && file.StartsWith("RIFF"u8) && file[8..].StartsWith("WEBP"u8) ? "image/webp"
        : null;
}
