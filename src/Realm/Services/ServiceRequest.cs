using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Threading.Tasks;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.Extensions.Primitives;

namespace Brimhold.Realm.Services;

/// <summary>A request to a service, read to its end.</summary>
public sealed class ServiceRequest
{
    private readonly IFormCollection? form;
    private readonly PlayerLanguages languages;

    private ServiceRequest(HttpRequest request, byte[] body, IFormCollection? form, SessionKeys keys, PlayerLanguages languages)
    {
        this.languages = languages;
        (Method, Path, Headers, Query, Body, this.form) = (request.Method, request.Path, request.Headers, request.Query, body, form);
        Target = request.HttpContext.Features.Get<IHttpRequestFeature>()!.RawTarget;
        User = keys.FindUserOfToken(this["sso_token"]);
    }

    public string Method { get; }
    public string Path { get; }

    /// <summary>Path and query as they were sent: signatures cover them.</summary>
    public string Target { get; }
    public IHeaderDictionary Headers { get; }

    /// <summary>Who is logged in with the request's token; null for nobody.</summary>
    public string? User { get; }
    public IQueryCollection Query { get; }
    public byte[] Body { get; }

    /// <summary>Those of the form alone.</summary>
    public IEnumerable<KeyValuePair<string, StringValues>> Fields => form ?? FormCollection.Empty.AsEnumerable();
    /// <summary>The form's fields as their signature covers them.</summary>
    public string SignedFields =>
        string.Join('&', Fields.Where(one => one.Key != "sign").OrderBy(one => one.Key, StringComparer.Ordinal).Select(one => $"{one.Key}={one.Value}"));
    public IFormFileCollection Files => form?.Files ?? new FormFileCollection();

    /// <summary>Which edition of the game asks: it stands in the address or in the signature. null for none.</summary>
    internal string? Edition => Array.Find(SampleGame.Editions, edition =>
        Target.Contains(edition, StringComparison.Ordinal) || Headers.Authorization.ToString().Contains(edition, StringComparison.Ordinal));

    /// <summary>
    /// The one of these texts, in English, Chinese and Thai, that the player reads. A text may be there in English alone. Of a player whose language
    /// nobody knows the edition tells it.
    /// </summary>
    internal T Pick<T>(params ReadOnlySpan<T> texts)
    {
        var index = Array.IndexOf(PlayerLanguages.Known, languages.Of(User, SampleGame.IsChinese(Edition) ? "cn" : "en"));
        return texts[index < texts.Length ? index : 0];
    }

    /// <summary>A parameter of the address or a field of the form; empty when it is in neither.</summary>
    public string this[string name] =>
        Query.TryGetValue(name, out var value) || form?.TryGetValue(name, out value) == true ? value.ToString() : "";

    internal static async Task<ServiceRequest> Read(HttpRequest request, SessionKeys keys, PlayerLanguages languages)
    {
        // The form's files are read from it later.
        var copy = new MemoryStream((int)(request.ContentLength ?? 0));
        await request.Body.CopyToAsync(copy, request.HttpContext.RequestAborted);
        copy.Position = 0;
        request.Body = copy;
        var form = request.HasFormContentType ? await request.ReadFormAsync(request.HttpContext.RequestAborted) : null;
        return new ServiceRequest(request, copy.ToArray(), form, keys, languages);
    }
}
