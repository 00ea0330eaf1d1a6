using System;
using System.Collections.Generic;
using System.Threading;
using Brimhold.Engine;
using Quarn.Runtime.Logging;

namespace Brimhold.Toolkit.Resources;

/// <summary>
/// Downloads named files from one address into one folder. Download threads receive them, one more thread writes and checks them.
/// A file appears under its name only when it is complete and as expected.
/// </summary>
[HiddenFromScripts]
public sealed partial class HttpThreadRequest : IDisposable
{
    private const int MAX_DEFAULT_DOWN_THREAD_NUM = 8;

    private static volatile bool IsAbort;

    // Guards everything below that more than one thread changes. Its waiters are the idle download threads, the idle write thread,
    // and download threads that are too far ahead of it.
    private readonly object gate = new();

    // What is asked for. A name is in the queue as well, unless its file is on its way: two transfers would write into one another.
    private readonly Dictionary<string, DownResInfo> _downDict = [];
    private readonly Queue<string> _downNames = [];
    private readonly HashSet<string> onTheirWay = [];
    private readonly List<Thread> _runDownThreadList = [];
    private readonly Thread _runWriteThread;
    private readonly CancellationTokenSource disposed = new();
    private readonly string _localSavePath;
    private readonly string _szBaseUrl;
    private readonly ILog? _log = LogManager.GetLogger(typeof(HttpThreadRequest));
    private Action<string, bool>? _downFileCallback;
    private bool _needStop;

    /// <param name="callback">Gets the name of each file and whether it is there, on the write thread: it must only hand them over.</param>
    /// <param name="threadCount">At most 8 download at a time.</param>
    public HttpThreadRequest(Action<string, bool> callback, string savePath, string baseUrl, int threadCount)
    {
        IsAbort = false;
        _downFileCallback = callback;
        _localSavePath = savePath;
        _szBaseUrl = baseUrl;
        _runWriteThread = Start(RunWrite, "Update writer");
        for (var i = 0; i < Math.Min(threadCount, MAX_DEFAULT_DOWN_THREAD_NUM); i++)
            _runDownThreadList.Add(Start(RunDown, "Update download"));
    }

    /// <summary>Threads that start from now on end at once.</summary>
    public static void AbortDown() => IsAbort = true;

    /// <summary>Does nothing for a name that is still queued.</summary>
    public void AddDownFile(DownResInfo info)
    {
        lock (gate)
        {
            if (!_downDict.TryAdd(info.name, info))
                return;
            _log?.InfoFormat("Add Down File, name:{0}", info.name);
            Enqueue(info.name);
        }
    }

    /// <summary>Begins a batch, whose files are taken from the last to the first.</summary>
    /// <param name="limit">Bytes per second; 0 for as fast as possible.</param>
    public void AddDownFiles(List<DownResInfo> list, int limit)
    {
        lock (gate)
        {
            _downSize = _totalDownSize = _lastTime = 0;
            _limitDownSize = limit;
            for (var i = list.Count - 1; i >= 0; i--)
            {
                _log?.InfoFormat("Add Down Files,index:{0}, name:{1}", i, list[i].name);
                if (!_downDict.ContainsKey(list[i].name))
                    Enqueue(list[i].name);
                _downDict[list[i].name] = list[i];
                CountWhatIsThere(list[i]);
            }
        }
    }

    public void StartDown()
    {
        lock (gate)
        {
            _needStop = false;
            Monitor.PulseAll(gate);
        }
    }

    /// <summary>Takes up no further file and ends the running transfers, which fail.</summary>
    public void StopDown()
    {
        lock (gate)
            _needStop = true;
    }

    public void ClearDown()
    {
        lock (gate)
        {
            _downDict.Clear();
            _downNames.Clear();
        }
    }

    /// <summary>Bytes of this batch that are there, also from earlier runs. What has to come once more doesn't count.</summary>
    public long GetDownSize() => Math.Max(Interlocked.Read(ref _totalDownSize), 0);

    /// <summary>Why the last file that failed has done so. Known before its callback.</summary>
    public UpdateFault LastFault { get; private set; }

    /// <summary>Ends the threads. Transfers are broken off, and nobody hears of them.</summary>
    public void Dispose()
    {
        IsAbort = true;
        lock (gate)
        {
            _downDict.Clear();
            _downNames.Clear();
            _downFileCallback = null;
            disposed.Cancel();
            Monitor.PulseAll(gate);
        }
        // It finishes a block at most. Whoever downloads the same file next must not meet it there.
        if (Thread.CurrentThread != _runWriteThread)
            _runWriteThread.Join();
        _runDownThreadList.Clear();
    }

    private Thread Start(Action run, string name)
    {
        var thread = new Thread(() =>
        {
            if (!IsAbort)
                run();
        })
        { IsBackground = true, Name = name };
        thread.Start();
        return thread;
    }

    private void Enqueue(string name)
    {
        if (onTheirWay.Contains(name))
            return;
        _downNames.Enqueue(name);
        Monitor.PulseAll(gate);
    }

    /// <summary>Waits for a file to download.</summary>
    /// <returns>null at the end</returns>
    private DownResInfo? Take()
    {
        lock (gate)
        {
            while (!disposed.IsCancellationRequested)
            {
                if (!_needStop && _downNames.TryDequeue(out var name))
                {
                    if (_downDict.Remove(name, out var info))
                    {
                        onTheirWay.Add(name);
                        return info;
                    }
                    EngineLog.Write("热更加载失败异常" + name);
                    Notify(name, null, false);
                }
                else
                {
                    Monitor.Wait(gate);
                }
            }
            return null;
        }
    }

    /// <summary>On the write thread: a file has ended. One that has failed gets its next attempt.</summary>
    private void Complete(string name, DownResInfo? info, bool success)
    {
        Action<string, bool>? callback;
        lock (gate)
        {
            onTheirWay.Remove(name);
            if (success)
            {
                _downDict.Remove(name); // asked for once more meanwhile
            }
            else
            {
                var isStopped = _needStop || disposed.IsCancellationRequested;
                if (!isStopped && info != null && --info.downCount > 0)
                    _downDict.TryAdd(name, info);
                if (_downDict.ContainsKey(name))
                {
                    Enqueue(name);
                    if (!isStopped)
                        return;
                }
            }
            callback = _downFileCallback;
        }
        if (!success)
        {
            LastFault = info?.fault ?? UpdateFault.Release;
            // After a lost connection the next run goes on behind what has come.
            if (LastFault != UpdateFault.Connection)
                DeletePart(name);
        }
        callback?.Invoke(name, success);
    }
}
