using System;
using System.IO;

namespace Brimhold.Desktop;

/// <summary>Holds a data folder for one running client. The system gives it back when the process ends, however it ends.</summary>
internal sealed class DataClaim : IDisposable
{
    // "In use by another process" as Windows, Linux and macOS tell it.
    private static readonly int[] inUse = [unchecked((int)0x80070020), 11, 35];

    private readonly FileStream file;

    private DataClaim(FileStream file) => this.file = file;

    /// <returns>null when another client holds the folder.</returns>
    /// <exception cref="IOException">The folder can't be written, like other exceptions of that meaning.</exception>
    public static DataClaim? Take(string folder)
    {
        Directory.CreateDirectory(folder);
        try
        {
            return new DataClaim(new FileStream(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None));
        }
        catch (IOException e) when (Array.IndexOf(inUse, e.HResult) >= 0)
        {
            return null;
        }
    }

    public void Dispose() => file.Dispose();
}
