using System.IO;
using Quarn.Base;

namespace Brimhold.Toolkit.Resources;

/// <summary>A file to download.</summary>
public class DownResInfo : IClear
{
    /// <summary>Below the base address and below the folder.</summary>
    public string name = "";

    /// <summary>Bytes that are there already; the transfer goes on behind them.</summary>
    public int nDownSize;

    /// <summary>The size of the whole file in bytes.</summary>
    public int nFileSize;

    /// <summary>Attempts that are left.</summary>
    public int downCount;

    /// <summary>Of the whole file: 32 lower-case digits.</summary>
    public string md5 = "";

    /// <summary>Open while the file is being written.</summary>
    public FileStream? file;

    /// <summary>There is no room for the file, for example: what else arrives of it is of no use.</summary>
    internal volatile bool isLost;

    /// <summary>The sum of what the last attempt has received; empty when that isn't the whole file.</summary>
    internal string receivedMd5 = "";

    /// <summary>Bytes of the file that the batch's progress counts.</summary>
    internal int counted;

    /// <summary>Why the last attempt has failed, if it has.</summary>
    internal volatile UpdateFault fault;

    public void Clear()
    {
        name = md5 = receivedMd5 = "";
        nDownSize = nFileSize = downCount = 0;
        isLost = false;
        counted = 0;
        fault = default;
        file?.Dispose();
        file = null;
    }
}
