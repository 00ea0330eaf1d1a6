using Quarn.Runtime.Util;

namespace Quarn.Runtime.Definition;

/// <summary>A path below the content, downloaded or packaged, in the forms that readers of files and of addresses want.</summary>
public readonly struct PathWrapper(string relativePath)
{
    public string RelativePath { get; } = relativePath;

    public string FilePath => PathHelper.ReplaceESC(FileHelper.GetFilePath(RelativePath));

    public string UrlPath => PathHelper.ReplaceESC(FileHelper.GetFileUrl(RelativePath));

    public override string ToString() => FilePath;
}
