using System;
using System.Buffers;
using System.Collections.Generic;
using System.IO;
using System.Net.Http;
using System.Text;
using System.Threading;
using System.Threading.Tasks;

namespace Brimhold.Engine;

/// <summary>
/// One transfer by http, https or from a file. It runs in the background; every request that was sent finishes exactly once,
/// on the main thread in a later frame, also when it is aborted or disposed of on the way.
/// </summary>
[HiddenFromScripts]
public sealed partial class WebRequest : Operation, IDisposable
{
    private static readonly HttpMessageInvoker client = new(WebHosts.NewHandler());
    private static readonly Lazy<HttpMessageInvoker> stayingClient = new(() =>
    {
        var handler = WebHosts.NewHandler();
        handler.AllowAutoRedirect = false;
        return new HttpMessageInvoker(handler);
    });

    private static readonly IReadOnlyDictionary<string, string> noHeaders = new Dictionary<string, string>();
    private static readonly SearchValues<char> forNames =
        SearchValues.Create("!#$%&'*+-.^_`|~0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz");

    private readonly List<KeyValuePair<string, string>> headers = [];
    private readonly CancellationTokenSource abort = new();
    private byte[]? upload;
    private string? uploadKind;
    private Result result = new();
    private long uploaded, downloaded, expected;
    private bool sent;

    /// <summary>What the background worker hands over, complete, at the end.</summary>
    private sealed class Result
    {
        public int Status;
        public string Error = "";
        public bool IsNetworkError;
        public byte[] Data = [];
        public IReadOnlyDictionary<string, string> Headers = noHeaders;
    }

    /// <param name="address">http, https, <c>file://</c> or the absolute path of a file</param>
    public WebRequest(string address, string method = "GET")
    {
        Address = address;
        Method = method;
        LongestAnswer = method == "GET" ? 256 << 20 : 32 << 20;
    }

    public static WebRequest Get(string address) => new(address);
    public static WebRequest Head(string address) => new(address, "HEAD");

    public static WebRequest Post(string address, WebForm? form)
    {
        var request = new WebRequest(address, "POST");
        request.SetBody(form?.ToBytes() ?? [], form?.ContentType ?? "application/x-www-form-urlencoded");
        return request;
    }

    public string Address { get; }
    public string Method { get; }

    /// <summary>Whole seconds for the entire transfer; 0 waits without end.</summary>
    public int Timeout { get; set; }

    /// <summary>
    /// Bytes that a server may send; more is a network error. Whole files come by GET, and what answers a form is far smaller.
    /// </summary>
    public int LongestAnswer { get; set; }

    /// <summary>false hands over a redirect as it is, with the header <c>Location</c>.</summary>
    public bool FollowsRedirects { get; set; } = true;

    /// <param name="kind">The content type, unless a header names another one; null sends none.</param>
    public void SetBody(byte[] bytes, string? kind = null) => (upload, uploadKind) = (bytes, kind);

    /// <summary>Sends the value exactly as it is. Throws for a header that can't be sent.</summary>
    public void SetHeader(string name, string value)
    {
        if (sent)
            throw new InvalidOperationException("The request has been sent already");
        if (string.IsNullOrEmpty(name) || name.AsSpan().ContainsAnyExcept(forNames))
            throw new ArgumentException($"\"{name}\" is no name for a header", nameof(name));
        ArgumentNullException.ThrowIfNull(value);
        if (value.AsSpan().IndexOfAny('\r', '\n', '\0') >= 0)
            throw new ArgumentException($"The value of {name} spans several lines", nameof(value));
        if (Is(name, "Content-Length") || Is(name, "Transfer-Encoding"))
            throw new ArgumentException($"{name} follows from the body and can't be set", nameof(name));
        if (Find(name) is >= 0 and var known)
            headers.RemoveAt(known);
        headers.Add(new(name, value));
    }

    public string? GetHeader(string name) => Find(name) is >= 0 and var known ? headers[known].Value : null;

    /// <summary>Starts the transfer. Nothing completes inside this call.</summary>
    public WebRequest Send()
    {
        if (sent)
            throw new InvalidOperationException("The request has been sent already");
        sent = true;
        if (Timeout > 0 && !abort.IsCancellationRequested)
            abort.CancelAfter(TimeSpan.FromSeconds(Timeout));
        Task.Run(Run);
        return this;
    }

    /// <summary>Ends the transfer; the request finishes with a network error.</summary>
    public void Abort()
    {
        if (IsDone || aborted)
            return;
        aborted = true;
        abort.Cancel();
    }

    private volatile bool aborted;

    /// <summary>Aborts what still runs. Results that are there stay readable.</summary>
    public void Dispose() => Abort();

    /// <summary>The HTTP status, 200 for a file that was read, 0 when there was no answer.</summary>
    public int Status => result.Status;

    /// <summary>Empty on success.</summary>
    public string Error => result.Error;

    /// <summary>No complete answer: unreachable, timed out, aborted, not found as a file.</summary>
    public bool IsNetworkError => result.IsNetworkError;

    /// <summary>An answer with a status of 400 or above; its body is readable.</summary>
    public bool IsHttpError => result.Status >= 400;

    public bool IsSuccess => IsDone && result.Error.Length == 0;

    /// <summary>What has arrived; never null.</summary>
    public byte[] Data => result.Data;

    public string Text
    {
        get
        {
            ReadOnlySpan<byte> bytes = result.Data;
            return Encoding.UTF8.GetString(bytes.StartsWith(Encoding.UTF8.Preamble) ? bytes[3..] : bytes);
        }
    }

    /// <summary>Looked up without regard to case; the usual names are spelt as usual, <c>Content-Type</c> for one.</summary>
    public IReadOnlyDictionary<string, string> ResponseHeaders => result.Headers;

    public string? GetResponseHeader(string name) => result.Headers.GetValueOrDefault(name);

    public long UploadedBytes => Volatile.Read(ref uploaded);
    public long DownloadedBytes => Volatile.Read(ref downloaded);

    public float UploadProgress => IsDone ? 1 : upload is { Length: > 0 } body ? (float)UploadedBytes / body.Length : 0;

    public float DownloadProgress
    {
        get
        {
            var all = Volatile.Read(ref expected);
            return IsDone ? 1 : all > 0 ? Maths.Clamp01((float)DownloadedBytes / all) : 0;
        }
    }

    public override float Progress => upload is { Length: > 0 } ? (UploadProgress + DownloadProgress) / 2 : DownloadProgress;

    private async Task Run()
    {
        var ended = new Result();
        try
        {
            if (FilePath(Address) is { } path)
                await Read(path, ended).ConfigureAwait(false);
            else
                await Transfer(ended).ConfigureAwait(false);
            if (ended.Status >= 400)
                ended.Error = $"HTTP status {ended.Status}";
        }
        catch (Exception e)
        {
            ended.IsNetworkError = true;
            ended.Error = e switch
            {
                OperationCanceledException when aborted => "Request aborted",
                OperationCanceledException => "Request timeout",
                HttpRequestException { InnerException: { } inner } => $"{e.Message} {inner.Message}",
                _ => e.Message,
            };
        }
        MainThread.Post(() =>
        {
            result = ended;
            abort.Dispose();
            Finish();
        });
    }

    private async Task Read(string path, Result ended)
    {
        using FileStream file = new(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete, 1, true);
        ended.Data = await ReadAll(file, file.Length, Array.MaxLength).ConfigureAwait(false);
        ended.Status = 200;
    }

    private async Task Transfer(Result ended)
    {
        if (!Uri.TryCreate(Address, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https"))
            throw new HttpRequestException($"\"{Address}\" is no address of the web or of a file");

        using var message = new HttpRequestMessage(new HttpMethod(Method), uri);
        if (upload != null)
        {
            message.Content = new CountedContent(this, upload);
            if (uploadKind != null)
                message.Content.Headers.TryAddWithoutValidation("Content-Type", uploadKind);
        }
        foreach ((var name, var value) in headers)
        {
            if (message.Headers.TryAddWithoutValidation(name, value))
                continue;
            // The runtime keeps the headers that describe a body apart from the others.
            message.Content ??= new ByteArrayContent([]);
            message.Content.Headers.Remove(name);
            message.Content.Headers.TryAddWithoutValidation(name, value);
        }
        if (GetHeader("User-Agent") == null)
            message.Headers.TryAddWithoutValidation("User-Agent", $"{Application.ProductName}/{Application.Version}");

        using var answer = await (FollowsRedirects ? client : stayingClient.Value).SendAsync(message, abort.Token).ConfigureAwait(false);
        ended.Status = (int)answer.StatusCode;
        var received = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach (var header in answer.Headers.NonValidated)
            received[header.Key] = header.Value.ToString();
        foreach (var header in answer.Content.Headers.NonValidated)
            received[header.Key] = header.Value.ToString();
        ended.Headers = received;
        if (Method == "HEAD")
            return;
        await using var body = await answer.Content.ReadAsStreamAsync(abort.Token).ConfigureAwait(false);
        ended.Data = await ReadAll(body, answer.Content.Headers.ContentLength ?? 0, LongestAnswer).ConfigureAwait(false);
    }

    private async Task<byte[]> ReadAll(Stream body, long length, int longest)
    {
        if (length > longest)
            throw TooLong();
        Volatile.Write(ref expected, length);
        // An announced length is only believed as far as data follow.
        var data = new byte[Math.Clamp(length, 0, 16 << 20)];
        var count = 0;
        while (true)
        {
            if (count == data.Length)
            {
                var one = new byte[1];
                if (await body.ReadAsync(one, abort.Token).ConfigureAwait(false) == 0)
                    return data;
                if (count >= longest)
                    throw TooLong();
                Array.Resize(ref data, (int)Math.Min(longest, Math.Max(4096, data.Length * 2L)));
                data[count++] = one[0];
            }
            var read = await body.ReadAsync(data.AsMemory(count), abort.Token).ConfigureAwait(false);
            if (read == 0)
                break;
            count += read;
            Volatile.Write(ref downloaded, count);
        }
        Array.Resize(ref data, count);
        return data;

        IOException TooLong() => new($"The answer is longer than {longest} bytes");
    }

    /// <returns>null for an address of the web</returns>
    private static string? FilePath(string address)
    {
        var path = Folders.Resolve(address);
        var isUrl = path.StartsWith("file://", StringComparison.OrdinalIgnoreCase);
        if (isUrl)
        {
            // Clients put "file://" or "file:///" before a path that may begin with "/" itself, and escape nothing.
            path = path["file://".Length..].TrimStart('/');
            if (!OperatingSystem.IsWindows())
                path = "/" + path;
        }
        if (!isUrl && !Path.IsPathFullyQualified(path))
            return null;
        return !isUrl || File.Exists(path) ? path : Uri.UnescapeDataString(path);
    }

    private int Find(string name)
    {
        for (var i = 0; i < headers.Count; i++)
        {
            if (Is(headers[i].Key, name))
                return i;
        }
        return -1;
    }

    private static bool Is(string? a, string b) => string.Equals(a, b, StringComparison.OrdinalIgnoreCase);

    /// <summary>A body that counts what has gone out.</summary>
    private sealed class CountedContent(WebRequest owner, byte[] bytes) : HttpContent
    {
        private const int Step = 32 << 10;

        protected override async Task SerializeToStreamAsync(Stream stream, System.Net.TransportContext? context, CancellationToken cancel)
        {
            Volatile.Write(ref owner.uploaded, 0);
            for (var at = 0; at < bytes.Length; at += Step)
            {
                var length = Math.Min(Step, bytes.Length - at);
                await stream.WriteAsync(bytes.AsMemory(at, length), cancel).ConfigureAwait(false);
                Volatile.Write(ref owner.uploaded, at + length);
            }
        }

        protected override Task SerializeToStreamAsync(Stream stream, System.Net.TransportContext? context) =>
            SerializeToStreamAsync(stream, context, CancellationToken.None);

        protected override bool TryComputeLength(out long length)
        {
            length = bytes.Length;
            return true;
        }
    }
}
