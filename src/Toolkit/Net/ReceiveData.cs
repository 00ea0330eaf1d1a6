using System;
using System.Threading;
using Quarn.Base;
using Quarn.Modular.NetWork;

namespace Brimhold.Game.Net;

/// <summary>A received message in an array of the byte cache. Comes from the class pool and goes back there.</summary>
public class ReceiveData : IClear
{
    private static int HASHCODE_ReceiveData = 1;

    private int _hashId;
    private int _length;
    private byte[]? _data;

    public PackHeadType PackType;

    /// <summary>Longer than the message as a rule.</summary>
    public byte[]? Data => _data;

    public int Length => _length;

    public void SetData(byte[]? buffer, int offset, int dataLen)
    {
        if (buffer is null)
            return;
        if (_data is null || _data.Length < dataLen)
        {
            if (_data is not null)
                NetworkModule.ByteCache.Push(_data);
            _data = NetworkModule.ByteCache.Pop(dataLen);
        }
        Buffer.BlockCopy(buffer, offset, _data, 0, dataLen);
        _length = dataLen;
    }

    public bool IsNull() => _data is null || _length < 1;

    public void Clear()
    {
        if (_data is not null)
            NetworkModule.ByteCache.Push(_data);
        _data = null;
        _length = 0;
    }

    public override int GetHashCode() => _hashId != 0 ? _hashId : _hashId = Interlocked.Increment(ref HASHCODE_ReceiveData) - 1;
}
