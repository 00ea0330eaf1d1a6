using System;
using System.IO;
using System.Text;
using Brimhold.Formats;
using ORN.Foundation.Log;

namespace ORN.Core.Components;

/// <summary>A small text file.</summary>
public interface IFilePersistence
{
    /// <returns>whether the file holds the text now; if not, it holds what it held before</returns>
    bool Write(string data);

    /// <returns>empty text for what can't be read</returns>
    string Read();
}

/// <summary>Makes text files for the SDK's modules, below the player's data folder.</summary>
public sealed class PersistenceComponent : IComponent
{
    private const string TAG = "PersistenceComponent";

    public IFilePersistence CreateFilePersistence(string dirName, string fileName) => new FilePersistence(Prepare(dirName, fileName));

    private static string? Prepare(string dirName, string fileName)
    {
        try
        {
            var path = ORNSDKContext.DataPath;
            if (dirName.Length > 0)
            {
                path += "/" + dirName;
                Directory.CreateDirectory(path);
            }
            if (fileName.Length > 0)
            {
                path += "/" + fileName;
                if (!File.Exists(path))
                    File.Create(path).Dispose();
            }
            UniformLogger.Debug(TAG, "GetCacheFilePath filePath : " + path);
            return path;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException)
        {
            UniformLogger.Error(TAG, "GetCacheFilePath Exception : " + e.Message, e);
            return null;
        }
    }
}

/// <inheritdoc/>
/// <param name="filePath">null for a file that can't be made.</param>
public sealed class FilePersistence(string? filePath) : IFilePersistence
{
    private const string TAG = "FileStorage";

    public bool Write(string data)
    {
        try
        {
            var bytes = Encoding.UTF8.GetBytes(data);
            WholeFile.Write(filePath ?? throw new IOException("There is no file"), bytes, bytes.Length);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            UniformLogger.Error(TAG, "File Write Exception : " + e.Message, e);
            return false;
        }
    }

    public string Read()
    {
        try
        {
            return File.ReadAllText(filePath ?? throw new IOException("There is no file"));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            UniformLogger.Debug(TAG, "File Read Exception : " + e.Message);
            return "";
        }
    }
}
