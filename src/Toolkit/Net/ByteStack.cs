using System;
using System.Collections.Generic;
using System.Threading;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Net;

public interface IByteStack
{
    byte[] Pop(int maxLen);
    void Push(byte[]? buffers);
}

/// <summary>Byte arrays for reuse, sorted by a few lengths. Safe from any thread.</summary>
public class ByteStack : IByteStack, IDisposable
{
    private const int defaultCapacityMin = 512;
    private const int defaultCapacity = 1024;

    // Longer arrays are rare, and in all their lengths they would add up to gigabytes.
    private const int LongestKept = 256 * 1024;
    private const long MostKept = 64 << 20;

    private readonly Lock gate = new();
    private readonly Dictionary<int, Stack<byte[]>> stackDict = [];
    private long kept;

    /// <summary>A zeroed array, usually longer than asked for: 512 bytes, 1024, or a multiple of 5120.</summary>
    public byte[] Pop(int maxLen)
    {
        var key = getBufferLen(maxLen);
        var length = key == 0 ? defaultCapacityMin : key * defaultCapacity;
        byte[]? free;
        lock (gate)
        {
            if (!stackDict.TryGetValue(key, out var stack))
                stackDict.Add(key, stack = new Stack<byte[]>());
            if (stack.TryPop(out free))
                kept -= free.Length;
        }
        if (free?.Length != length)
            return new byte[length];
        Array.Clear(free);
        return free;
    }

    /// <summary>Takes back only arrays of lengths that were asked for, and leaves very long ones to the garbage collector.</summary>
    public void Push(byte[]? buffers)
    {
        if (buffers is null)
        {
            EngineLog.Error("[Remote] byteStack push buffer null!!");
            return;
        }
        var key = getBufferLen(buffers.Length);
        lock (gate)
        {
            if (stackDict.TryGetValue(key, out var stack))
            {
                if (buffers.Length > LongestKept || kept + buffers.Length > MostKept)
                    return;
                stack.Push(buffers);
                kept += buffers.Length;
                return;
            }
        }
        EngineLog.Error($"[Remote] byteStack push error:{key}   len:{buffers.Length}");
    }

    public void Dispose()
    {
        lock (gate)
        {
            stackDict.Clear();
            kept = 0;
        }
    }

    /// <summary>In steps of 1024 bytes; 0 stands for 512.</summary>
    private static int getBufferLen(int len)
    {
        if (len <= defaultCapacityMin)
            return 0;
        if (len <= defaultCapacity)
            return 1;
        var steps = (len - 1) / defaultCapacity + 1;
        return (steps + 4) / 5 * 5;
    }
}
