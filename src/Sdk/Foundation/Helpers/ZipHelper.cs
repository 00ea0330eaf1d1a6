using System;
using System.IO;
using ICSharpCode.SharpZipLib.Checksum;
using ICSharpCode.SharpZipLib.Zip;
using ORN.Foundation.Log;

namespace ORN.Foundation.Helpers;

public static class ZipHelper
{
    private const int BestCompression = 9;

    /// <summary>Packs a file, or all files below a folder, side by side: the archive knows no folders.</summary>
    /// <param name="password">null or empty for none</param>
    /// <returns>false, and a line in the log, when it failed; a part of the archive may then be there</returns>
    public static bool CreateZip(string sourceFilePath, string destinationZipFilePath, string? password)
    {
        try
        {
            using var zipStream = new ZipOutputStream(File.Create(destinationZipFilePath));
            zipStream.SetLevel(BestCompression);
            if (!string.IsNullOrEmpty(password))
                zipStream.Password = password;
            CreateZipFiles(sourceFilePath, zipStream);
            zipStream.Finish();
            return true;
        }
        catch (Exception e)
        {
            UniformLogger.Warn("ZipHelper", "", e);
            return false;
        }
    }

    public static void CreateZipFiles(string sourceFilePath, ZipOutputStream zipStream)
    {
        if (!Directory.Exists(sourceFilePath))
        {
            ZipFile(sourceFilePath, zipStream);
            return;
        }
        foreach (var path in Directory.GetFileSystemEntries(sourceFilePath))
            CreateZipFiles(path, zipStream);
    }

    public static void ZipFile(string sourceFilePath, ZipOutputStream zipStream)
    {
        var data = File.ReadAllBytes(sourceFilePath);
        var sum = new Crc32();
        sum.Update(data);
        zipStream.PutNextEntry(new ZipEntry(Path.GetFileName(sourceFilePath)) { DateTime = DateTime.Now, Size = data.Length, Crc = sum.Value });
        zipStream.Write(data, 0, data.Length);
    }
}
