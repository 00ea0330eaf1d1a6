using System;
using System.IO;
using System.Net;
using System.Net.Http;
using System.Net.Http.Headers;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Resources;

/// <summary>
/// Downloads one file in the background. Its owner looks at it from the main thread, frame by frame, until it has failed or is
/// done; a routine can wait for its end.
/// </summary>
[HiddenFromScripts]
public sealed class HttpFileDown : CustomWait
{
    private const int DEFAULT_DOWNLOAD_BUFFERLENGTH = 65536;
    private const int ResponseTimeout = 5000;

    // The transfer doesn't know this object, so that one which its owner has dropped can be collected, and then ends.
    private readonly Transfer transfer;

    /// <param name="continueFromLast">Goes on behind what is already in the file.</param>
    /// <param name="Async">false waits for the server's answer here.</param>
    public HttpFileDown(string url, string filePath, bool continueFromLast, bool Async)
    {
        transfer = new Transfer(filePath);
        var answer = transfer.Start(url, continueFromLast);
        if (answer != null && !Async)
            Task.WhenAny(answer).Wait();
        if (answer != null)
            _ = transfer.Receive(answer);
    }

    ~HttpFileDown() => Cancel();

    /// <summary>Of the whole file, in bytes; 0 until the server has answered.</summary>
    public long Size => Math.Max(Volatile.Read(ref transfer.FileSize), 0);

    /// <summary>Bytes in the file, with those that were there at the start.</summary>
    public long BytesReceived => Volatile.Read(ref transfer.BytesReceived);

    /// <summary>From 0 to 1; 100 for an empty file.</summary>
    public float Progress => Volatile.Read(ref transfer.FileSize) switch
    {
        < 0 => 0,
        0 => 100,
        var size => (float)((double)BytesReceived / size),
    };

    /// <summary>Empty while nothing has gone wrong.</summary>
    public string Error => transfer.Error;

    /// <summary>What went wrong is on this machine: there is no room for the file, for example.</summary>
    public bool CantStore => transfer.CantStore;

    public bool Cancelled => transfer.Cancelled != 0;

    /// <summary>The file is complete.</summary>
    public bool IsDone => Size > 0 && BytesReceived == Size;

    public override bool keepWaiting => transfer.Finished == 0;

    public void Cancel()
    {
        if (Interlocked.Exchange(ref transfer.Cancelled, 1) == 0)
            transfer.Fail("httpfile _cancelled");
    }

    /// <summary>Closes the file. What has arrived stays there.</summary>
    public void Finish() => transfer.Finish();

    private sealed class Transfer(string filePath)
    {
        private const string EndedEarly = "bytesRead is null";

        public long FileSize = -1;
        public long BytesReceived;
        public volatile string Error = "";
        public volatile bool CantStore;
        public int Cancelled;
        public volatile int Finished;

        private readonly CancellationTokenSource end = new();
        private readonly Lock gate = new(); // held for each write, so that the file is closed between two of them
        private FileStream? file;

        public Task<HttpResponseMessage>? Start(string url, bool continueFromLast)
        {
            try
            {
                CantStore = true;
                file = new FileStream(filePath, continueFromLast ? FileMode.OpenOrCreate : FileMode.Create, FileAccess.Write, FileShare.Read, 0);
                BytesReceived = file.Seek(0, SeekOrigin.End);
                CantStore = false;
                var request = new HttpRequestMessage(HttpMethod.Get, url);
                request.Headers.ConnectionClose = true;
                if (BytesReceived > 0)
                    request.Headers.Range = new RangeHeaderValue(BytesReceived, null);
                end.CancelAfter(ResponseTimeout);
                return UpdateWeb.Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, end.Token);
            }
            catch (Exception e)
            {
                Fail(e.Message);
                return null;
            }
        }

        public async Task Receive(Task<HttpResponseMessage> answer)
        {
            try
            {
                using var response = await answer.ConfigureAwait(false);
                if (!Accept(response))
                    return;
                using var body = await response.Content.ReadAsStreamAsync(end.Token).ConfigureAwait(false);
                var buffer = new byte[Math.Min(FileSize - BytesReceived, DEFAULT_DOWNLOAD_BUFFERLENGTH)];
                int count;
                do
                {
                    end.CancelAfter(UpdateWeb.SilenceTimeout);
                    count = await body.ReadAsync(buffer, end.Token).ConfigureAwait(false);
                }
                while (Write(buffer, count));
                if (BytesReceived != FileSize || BytesReceived == 0)
                    Fail(EndedEarly);
            }
            catch (OperationCanceledException)
            {
                Fail("The server is silent");
            }
            catch (HttpIOException e) when (e.HttpRequestError == HttpRequestError.ResponseEnded)
            {
                Fail(EndedEarly);
            }
            catch (Exception e)
            {
                Fail(e.Message);
            }
            finally
            {
                Finish();
            }
        }

        private bool Accept(HttpResponseMessage response)
        {
            var continues = response.StatusCode == HttpStatusCode.PartialContent;
            if ((!continues && response.StatusCode != HttpStatusCode.OK)
                || (continues && response.Content.Headers.ContentRange is { From: { } from } && from != BytesReceived))
            {
                Fail("httpfile response not ok");
                return false;
            }
            if (response.Content.Headers.ContentLength is not { } length)
            {
                Fail("httpfile response without a length");
                return false;
            }
            lock (gate)
            {
                if (Finished != 0)
                    return false;
                // The server may send the whole file although only the rest was asked for.
                if (!continues)
                {
                    file!.SetLength(0);
                    BytesReceived = 0;
                }
                FileSize = BytesReceived + length;
            }
            return true;
        }

        /// <returns>whether there is more to come</returns>
        private bool Write(byte[] buffer, int count)
        {
            lock (gate)
            {
                if (count == 0 || Finished != 0)
                    return false;
                CantStore = true;
                file!.Write(buffer, 0, count);
                CantStore = false;
                Volatile.Write(ref BytesReceived, BytesReceived + count);
                return BytesReceived < FileSize;
            }
        }

        /// <summary>The first reason stays.</summary>
        public void Fail(string error)
        {
            if (Finished == 0 && Error.Length == 0)
                Error = error;
            Finish();
        }

        public void Finish()
        {
            if (Interlocked.Exchange(ref Finished, 1) != 0)
                return;
            lock (gate)
                file?.Dispose();
            end.Cancel();
        }
    }
}
