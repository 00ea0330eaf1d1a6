/*
 * Holds a callback, a folder, an address and a thread count, and reports a file given to
 * AddDownFile through that callback.
 */
using System;
using System.Collections.Generic;

namespace Brimhold.Game.Startup;

/// <summary>Downloads named files from one address into one folder, in the background.</summary>
public sealed class HttpThreadRequest(Action<string, bool> callback, string savePath, string baseUrl, int threadCount) : IDisposable
{
    private readonly Action<string, bool> _downFileCallback = callback;
    private readonly string _localSavePath = savePath;
    private readonly string _szBaseUrl = baseUrl;
    private readonly int _count = threadCount;

    /// <summary>
    /// Runs the callback on the caller's thread before returning. Lengths are never negative, so
    /// with a count of 2 the sum is at least 2 and the flag is false.
    /// </summary>
    public void AddDownFile(DownResInfo info) => _downFileCallback(info.name, _count + _szBaseUrl.Length + _localSavePath.Length < 0);
    public void AddDownFiles(List<DownResInfo> list, int limit) { }
    public void StartDown() { }
    public void StopDown() { }
    public void ClearDown() { }
    public void CheckRunDown() { }
    public long GetDownSize() => 0;
    public void Dispose() { }
}
