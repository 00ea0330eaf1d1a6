using System;
using System.Collections;
using Brimhold.Engine;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Panels;

/// <summary>Fetches a small picture, and shows that it does.</summary>
internal static class PictureFromWeb
{
    private const int Patience = 5, MostBytes = 8 << 20;

    /// <param name="target">Hidden until its picture is there.</param>
    /// <param name="failed">Runs when there is none.</param>
    public static IEnumerator Load(string address, GameObject? target, GameObject? loadingMark, Action failed)
    {
        target?.SetActive(false);
        loadingMark?.SetActive(true);
        using var request = WebRequest.Get(address);
        (request.Timeout, request.LongestAnswer) = (Patience, MostBytes);
        yield return request.Send();
        loadingMark?.SetActive(false);
        if (request.Texture is not { } picture)
        {
            UniformLogger.Error("ORNPlayerRelationshipPanelBehaviour", "Error downloading image: " + request.Error);
            failed();
            yield break;
        }
        if (target?.GetComponent<RawImage>() is { } image)
        {
            image.Texture = picture;
            target.SetActive(true);
        }
    }
}
