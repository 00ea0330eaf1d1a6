using System;
using System.Collections;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Shows pictures from the web. The last one asked for counts; the image's object appears with it.</summary>
public class DownLoadImageFromUrl : Behaviour
{
    private const short MaxWorkNum = 3;
    private const int MostBytes = 32 << 20;

    /// <summary>Seconds after which the picture that is wanted takes the place of one that isn't any more: its server may never answer.</summary>
    private const float LongestWait = 5;

    public RawImage? imageMono;

    private readonly Dictionary<string, Texture2D> texCache = [];
    private readonly OrderedDictionary<string, WebRequest> loadQueue = [];
    private readonly Queue<string> waitingList = [];
    private Routine? wait;
    private string currUrl = "";

    /// <param name="url">http or https. It may come from other players, so it can't name a file of this one.</param>
    public void ShowImage(string? url)
    {
        if (string.IsNullOrEmpty(url) || url == currUrl)
            return;
        currUrl = url;
        if (Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme is "http" or "https")
            Load(url);
        else
            EngineLog.Error($"No picture from {url}: that is no address of the web");
    }

    protected override void OnDestroy()
    {
        waitingList.Clear();
        // Somebody else may show them, too.
        texCache.Clear();
        foreach (var request in loadQueue.Values)
            request.Dispose();
        loadQueue.Clear();
    }

    private void Load(string url)
    {
        if (!imageMono || loadQueue.ContainsKey(url))
            return;
        if (texCache.TryGetValue(url, out var texture))
        {
            Show(url, texture);
            return;
        }
        if (loadQueue.Count >= MaxWorkNum)
        {
            waitingList.Enqueue(url);
            wait?.Stop();
            wait = StartRoutine(TakeAPlace(url));
            return;
        }
        var request = loadQueue[url] = WebRequest.Get(url);
        request.LongestAnswer = MostBytes;
        request.Send().completed += _ => Take(url, request);
    }

    private IEnumerator TakeAPlace(string url)
    {
        var begin = Time.UnscaledTime;
        while (Time.UnscaledTime - begin < LongestWait)
            yield return null;
        if (url != currUrl || loadQueue.ContainsKey(url) || texCache.ContainsKey(url))
            yield break;
        var unwanted = loadQueue.GetAt(0).Value;
        loadQueue.RemoveAt(0);
        unwanted.Dispose();
        Load(url);
    }

    private void Take(string url, WebRequest request)
    {
        // Ended by our own end, or for a picture that was wanted more.
        if (IsDestroyed || loadQueue.GetValueOrDefault(url) != request)
            return;
        loadQueue.Remove(url);
        if (request.Texture is { } texture)
        {
            texCache[url] = texture;
            Show(url, texture);
        }
        else
        {
            EngineLog.Error($"No picture from {url}: {(request.IsSuccess ? "the answer is none" : request.Error)}");
            // So that it can be asked for again.
            if (url == currUrl)
                currUrl = "";
        }
        // Nobody wants to see the others any more.
        while (waitingList.TryDequeue(out var next))
        {
            if (next == currUrl)
                Load(next);
        }
    }

    private void Show(string url, Texture2D texture)
    {
        if (url != currUrl || !imageMono)
            return;
        imageMono.Texture = texture;
        imageMono.GameObject.SetActive(true);
    }
}
