using System.Globalization;
using ORN.Framework.VO;

namespace ORN.Modules.Storage.VO;

/// <summary>An upload that only has to be started.</summary>
public sealed class ORNStorageUpload
{
    /// <summary>The file's name in the storage; null when it got none.</summary>
    public string? DestFileName { get; init; }
    public string SourceFilePath { get; init; } = "";
    public string GameId { get; init; } = "";

    /// <summary>Unix time in seconds.</summary>
    public long Timestamp { get; init; }
    public ORNStorageShelfTime Validity { get; init; } = ORNStorageShelfTime.UNSPECIFIED;

    /// <summary>The caller's own signature, if there is one.</summary>
    public string? Sign { get; init; }

    /// <summary>Scheme and host of where everybody can get the file.</summary>
    public string Domain { get; init; } = "";

    public bool ShelfTime => Validity != ORNStorageShelfTime.UNSPECIFIED;

    /// <summary>Where the file will be. The storage names its folders by the clocks of the American east coast.</summary>
    /// <returns>empty without a name, and for files that stay when the game's id is too short to have a folder</returns>
    public string GetUploadUrl()
    {
        if (string.IsNullOrEmpty(DestFileName))
            return "";
        var date = ORNEasternStandardTime.Of(Timestamp).Date;
        if (ShelfTime)
            return string.Create(CultureInfo.InvariantCulture, $"{Domain}/storage/data_{Validity.Day()}days/{date:yyyyMMdd}/{date:HH}/{GameId}.{DestFileName}");
        return GameId.Length < 4 ? ""
            : string.Create(CultureInfo.InvariantCulture, $"{Domain}/storage/protracted/{GameId[..4]}/{GameId}/{date:yyyy'/'MMdd'/'HH}/{DestFileName}");
    }
}

public static class Extensions
{
    public static int Day(this ORNStorageShelfTime shelfTime) => (int)shelfTime;
}
