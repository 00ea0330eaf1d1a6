using System;
using System.IO;

namespace Brimhold.Desktop;

/// <summary>Holds a data folder for one running client. The system gives it back when the process ends, however it ends.</summary>
internal sealed class DataClaim : IDisposable
{
    private readonly FileStream file;

    private DataClaim(FileStream file) => this.file = file;

    /// <returns>null when another client holds the folder.</returns>
    public static DataClaim? Take(string folder)
    {
        Directory.CreateDirectory(folder);
        try
        {
            return new DataClaim(new FileStream(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None));
        }
        catch (IOException)
        {
            return null;
        }
    }

    public void Dispose() => file.Dispose();
}
