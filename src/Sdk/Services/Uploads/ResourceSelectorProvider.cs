using System;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Linq;
using ORN.Base.Foundation.ORNObject;

namespace ORN.Modules.ResourceUpload;

public enum ORNResourceType
{
    Nonsupport = 0,
    Image = 1,
    Video = 2,
    File = 3,
}

/// <summary>Which files a page takes, and how large they may be. Pages may say it themselves.</summary>
public class ResourceSelectorProvider
{
    /// <summary>Endings in small letters, without their dots.</summary>
    public List<string> SupportImageTypes = [], SupportVideoTypes = [], SupportFileTypes = [];

    /// <summary>In megabytes; 0 for no limit.</summary>
    public int ImageMaxSize, VideoMaxSize, FileMaxSize;

    public static ResourceSelectorProvider MakeDefault() => new()
    {
        SupportImageTypes = ["jpg", "jpeg", "png", "gif", "bmp"],
        SupportVideoTypes = ["wmv", "mp4", "flv", "avi", "rmvb", "mpg", "mkv", "mov", "mts"],
        SupportFileTypes = ["doc", "docx", "ppt", "pptx", "xls", "xlsx", "pps", "pdf"],
        ImageMaxSize = 20,
        VideoMaxSize = 200,
        FileMaxSize = 100,
    };

    public List<string> GetSupportTypeList() => [.. SupportImageTypes, .. SupportVideoTypes, .. SupportFileTypes];

    public ORNResourceType GetResourceType(string path)
    {
        var ending = Path.GetExtension(path).TrimStart('.').ToLowerInvariant();
        return SupportImageTypes.Contains(ending) ? ORNResourceType.Image
            : SupportVideoTypes.Contains(ending) ? ORNResourceType.Video
            : SupportFileTypes.Contains(ending) ? ORNResourceType.File : ORNResourceType.Nonsupport;
    }

    /// <returns>in megabytes; 0 for no limit, as for files of other kinds</returns>
    public int GetMaxSize(string path) => GetResourceType(path) switch
    {
        ORNResourceType.Image => ImageMaxSize,
        ORNResourceType.Video => VideoMaxSize,
        ORNResourceType.File => FileMaxSize,
        _ => 0,
    };

    /// <param name="supportJson">A page's own rules. What they leave out, or don't say in a form that can be read, stays.</param>
    public void UpdateConfig(string? supportJson)
    {
        if (string.IsNullOrEmpty(supportJson))
            return;
        var rules = ORNJObjectSafe.Parse(supportJson);
        SupportImageTypes = Endings("image", SupportImageTypes);
        SupportVideoTypes = Endings("video", SupportVideoTypes);
        SupportFileTypes = Endings("file", SupportFileTypes);
        ImageMaxSize = Size("image", ImageMaxSize);
        VideoMaxSize = Size("video", VideoMaxSize);
        FileMaxSize = Size("file", FileMaxSize);

        List<string> Endings(string kind, List<string> present) => rules.GetValue<string>(kind + ".suffix", null) is { Length: > 0 } endings
            ? [.. endings.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries).Select(ending => ending.ToLowerInvariant())] : present;

        int Size(string kind, int present) =>
            int.TryParse(rules.GetValue<string>(kind + ".max_size", null), NumberStyles.None, CultureInfo.InvariantCulture, out var size) ? size : present;
    }
}
