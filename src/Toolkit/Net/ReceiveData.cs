using System;
using System.Threading;
using Quarn.Base;
using Quarn.Modular.NetWork;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Net;

/// <summary>A received message in an array of the byte cache. Comes from the class pool and goes back there.</summary>
public sealed class ReceiveData : IClear, IPassedOn
{
    /// <summary>Most messages are short; their array stays with the packet for the next one.</summary>
    private const int LongestKept = 512;

    private static int HASHCODE_ReceiveData = 1;

    private int _hashId;
    private int _length;
    private byte[]? _data;
    private byte[]? kept;

    public PackHeadType PackType;

    /// <summary>Its connection waits for it with the next message.</summary>
    internal bool IsAwaited;

    /// <summary>Longer than the message as a rule.</summary>
    public byte[]? Data => _data;

    public int Length => _length;

    public void SetData(byte[]? buffer, int offset, int dataLen)
    {
        if (buffer is null)
            return;
        if (_data is null && kept?.Length >= dataLen)
            _data = kept;
        if (_data is null || _data.Length < dataLen)
        {
            if (_data is not null)
                NetworkModule.ByteCache.Push(_data);
            _data = NetworkModule.ByteCache.Pop(dataLen);
        }
        buffer.AsSpan(offset, dataLen).CopyTo(_data);
        _length = dataLen;
    }

    public bool TryTakeBack()
    {
        if (!IsAwaited)
            return false;
        IsAwaited = false;
        Clear();
        return true;
    }

    public bool IsNull() => _data is null || _length < 1;

    public void Clear()
    {
        if (_data?.Length <= LongestKept)
            kept = _data;
        else if (_data is not null)
            NetworkModule.ByteCache.Push(_data);
        _data = null;
        _length = 0;
    }

    public override int GetHashCode() => _hashId != 0 ? _hashId : _hashId = Interlocked.Increment(ref HASHCODE_ReceiveData) - 1;
}
