using System;
using System.IO;
using System.Net;
using System.Net.Http;
using System.Net.Http.Headers;
using System.Security.Cryptography;
using System.Threading;

namespace Brimhold.Toolkit.Resources;

// The download threads: they fetch one file after the other and hand its bytes over in blocks.
public sealed partial class HttpThreadRequest
{
    private long _totalDownSize;
    private long _limitDownSize;
    private long _downSize; // in the running second
    private long _lastTime; // when that second began, in milliseconds; 0 before the first byte
    private long lastReceived; // when the latest bytes of any file came, in milliseconds

    private void RunDown()
    {
        while (Take() is { } info)
        {
            info.fault = UpdateFault.Release;
            Notify(info.name, info, UpdateWeb.IsFileName(info.name) && Download(info));
        }
    }

    private bool Download(DownResInfo info)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(disposed.Token);
        try
        {
            limit.CancelAfter(UpdateWeb.SilenceTimeout); // for the connection, its encryption and the first answer together
            using var request = new HttpRequestMessage(HttpMethod.Get, UpdateWeb.AddressOf(_szBaseUrl, info.name));
            if (info.nDownSize > 0)
                request.Headers.Range = new RangeHeaderValue(info.nDownSize, null);
            using var response = UpdateWeb.Client.Send(request, HttpCompletionOption.ResponseHeadersRead, limit.Token);
            if (response.StatusCode is not (HttpStatusCode.OK or HttpStatusCode.PartialContent))
            {
                _log?.WarnFormat("{0} can't be downloaded: HTTP status {1}", info.name, (int)response.StatusCode);
                if ((int)response.StatusCode < 500)
                    return Refuse(info);
                info.fault = UpdateFault.Connection; // what is there may still fit
                return false;
            }
            // Some servers send the whole file although only the rest was asked for.
            if (response.StatusCode == HttpStatusCode.OK)
                info.nDownSize = 0;
            CountWhatIsThere(info);
            var size = response.Content.Headers.ContentLength ?? -1;
            if (size + info.nDownSize != info.nFileSize)
            {
                _log?.WarnFormat("request file size error, the file:{0}, response size:{1}, info size:{2}", info.name, size, info.nFileSize);
                return Refuse(info);
            }
            using var end = limit.Token.UnsafeRegister(answer => ((HttpResponseMessage)answer!).Dispose(), response);
            return Receive(response.Content.ReadAsStream(), info, limit);
        }
        catch (Exception e)
        {
            _log?.WarnFormat("{0} can't be downloaded: {1}", info.name, e.Message);
            if (!info.isLost)
                info.fault = UpdateFault.Connection;
            // Files that come at the same time take each other's room on a slow line. One that has only waited for the others has lost no attempt.
            if (limit.IsCancellationRequested && Environment.TickCount64 - Interlocked.Read(ref lastReceived) < UpdateWeb.SilenceTimeout)
                info.downCount++;
            return false;
        }
    }

    /// <summary>What is there already doesn't fit: the next attempt starts from nothing.</summary>
    private static bool Refuse(DownResInfo info)
    {
        info.nDownSize = 0;
        return false;
    }

    private bool Receive(Stream body, DownResInfo info, CancellationTokenSource limit)
    {
        // Here, where several files are worked on at a time; the write thread would have to read them once more.
        using var md5 = info.nDownSize == 0 ? IncrementalHash.CreateHash(HashAlgorithmName.MD5) : null;
        info.receivedMd5 = "";
        while (info.nDownSize < info.nFileSize)
        {
            var length = Math.Min(info.nFileSize - info.nDownSize, MemBlock.Size);
            var block = TakeBlock(info);
            var filled = 0;
            try
            {
                while (filled < length)
                {
                    WaitForLimit();
                    limit.CancelAfter(UpdateWeb.SilenceTimeout);
                    var count = Volatile.Read(ref _needStop) || info.isLost ? 0 : body.Read(block.data, filled, length - filled);
                    if (count == 0)
                    {
                        if (!info.isLost)
                            info.fault = UpdateFault.Connection;
                        return false;
                    }
                    filled += count;
                    info.counted += count;
                    Count(count);
                }
            }
            finally
            {
                // Also when the connection breaks: on a slow line much time went into these bytes.
                md5?.AppendData(block.data, 0, filled);
                info.nDownSize += filled;
                block.nDownSize = filled;
                if (filled > 0)
                    HandOver(block);
                else
                    ReturnBlock(block);
            }
        }
        if (md5 != null)
            info.receivedMd5 = Convert.ToHexStringLower(md5.GetCurrentHash());
        return true;
    }

    /// <summary>The progress has what is there of the file, no matter which attempt has received it.</summary>
    private void CountWhatIsThere(DownResInfo info)
    {
        Interlocked.Add(ref _totalDownSize, info.nDownSize - info.counted);
        info.counted = info.nDownSize;
    }

    private void Count(int received)
    {
        if (_log is { IsInfoEnabled: true })
            _log.InfoFormat("on Receive, size:{0}", received);
        lock (gate)
        {
            var now = lastReceived = Environment.TickCount64;
            if (_lastTime == 0)
                _lastTime = now;
            var elapsed = now - _lastTime;
            if (elapsed <= 1000)
            {
                _downSize += received;
            }
            else
            {
                // The share of the second that runs now.
                var rest = elapsed % 1000;
                _lastTime = now - rest;
                _downSize = (_downSize + received) * rest / elapsed;
            }
            Interlocked.Add(ref _totalDownSize, received);
        }
    }

    private void WaitForLimit()
    {
        while (Volatile.Read(ref _limitDownSize) > 0 && IsOverLimit())
            Thread.Sleep(3);
    }

    private bool IsOverLimit()
    {
        lock (gate)
        {
            if (_downSize <= _limitDownSize)
                return false;
            var now = Environment.TickCount64;
            if (_lastTime != 0)
                return _downSize * 1000 / Math.Max(now - _lastTime, 1) > _limitDownSize;
            _lastTime = now;
            return false;
        }
    }
}
