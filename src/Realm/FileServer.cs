/*
 * Publishes a folder over HTTP and can spoil or alter the answers on the way. AddTo puts a step of
 * its own before the static files: a fault due for the path goes to Misbehave, the application
 * configuration may be answered with the changed copy from Announce, and other requests go on.
 * Realm calls AddTo before it adds the services, so requests for those pass through here too.
 */
using System;
using System.IO;
using System.Threading;
using System.Threading.Tasks;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.FileProviders;
using Quarn.Modular.Update;

namespace Brimhold.Realm;

/// <summary>Serves the published files: the application configuration and, below the platform's folder, the releases.</summary>
internal sealed class FileServer(string folder, RealmFaults faults, Func<RealmNotices> notices)
{
    private const string Configuration = "/applicationConfig.txt";
    private const int SlowStep = 1024, SlowPause = 100;

    public void AddTo(WebApplication web)
    {
        // PhysicalFileProvider throws on a missing folder and takes only absolute paths.
        Directory.CreateDirectory(folder);
        var files = new PhysicalFileProvider(Path.GetFullPath(folder));
        web.Use(async (context, next) =>
        {
            var file = files.GetFileInfo(context.Request.Path);
            // What the services answer is too short to be slow.
            if (faults.Take(context.Request.Path) is { } fault && (file.Exists || fault != RealmFault.Slow))
                await Misbehave(context, fault, file);
            else if (context.Request.Path.Value!.EndsWith(Configuration, StringComparison.Ordinal) && Announce(file) is { } changed)
                await context.Response.Body.WriteAsync(changed);
            else
                await next(context);
        });
        web.UseStaticFiles(new StaticFileOptions { FileProvider = files, ServeUnknownFileTypes = true });
    }

    /// <returns>null when the file says already all that there is to say</returns>
    private byte[]? Announce(IFileInfo file)
    {
        // Asked anew for each request, so notices changed while the realm runs count from the next
        // one.
        var now = notices();
        if (!now.Has(RealmNotice.AgedClient | RealmNotice.OldClient) || !file.Exists || ApplicationConfig.LoadConfigByPath(file.PhysicalPath!) is not { } configuration)
            return null;
        configuration.appMinVersion = RealmNotices.NewestClient;
        if (now.Has(RealmNotice.OldClient))
            configuration.appForceVersion = RealmNotices.NewestClient;
        return configuration.ToBytes();
    }

    private static async Task Misbehave(HttpContext context, RealmFault fault, IFileInfo file)
    {
        var answer = context.Response;
        if (fault == RealmFault.Silent)
            await Task.Delay(Timeout.Infinite, context.RequestAborted);
        // Faults that need bytes to spoil become a refusal where there is no file, as for messages
        // of the services.
        if (fault == RealmFault.Refuse || !file.Exists)
        {
            answer.StatusCode = StatusCodes.Status503ServiceUnavailable;
            return;
        }
        var bytes = await File.ReadAllBytesAsync(file.PhysicalPath!);
        switch (fault)
        {
            case RealmFault.Damage:
                // One flipped bit leaves the length right, so only the content gives it away.
                bytes[bytes.Length / 2] ^= 1;
                break;
            // The length is set after this, so HTTP sees a complete answer, one byte smaller than
            // the file.
            case RealmFault.Short:
                bytes = bytes[..^1];
                break;
        }
        answer.ContentLength = bytes.Length;
        if (fault is RealmFault.Cut or RealmFault.Stall)
        {
            // The whole length is announced but only half is sent: 2 bytes of 5.
            await answer.Body.WriteAsync(bytes.AsMemory(0, bytes.Length / 2));
            await answer.Body.FlushAsync();
            await Task.Delay(fault == RealmFault.Stall ? Timeout.Infinite : SlowPause, context.RequestAborted); // lets the half arrive
            context.Abort();
            return;
        }
        // 2500 bytes go slowly as 1024, 1024 and 452, with 100 ms after each; without Slow they go
        // in one piece.
        var step = fault == RealmFault.Slow ? SlowStep : Math.Max(bytes.Length, 1);
        for (var at = 0; at < bytes.Length; at += step)
        {
            await answer.Body.WriteAsync(bytes.AsMemory(at, Math.Min(step, bytes.Length - at)), context.RequestAborted);
            await answer.Body.FlushAsync();
            if (fault == RealmFault.Slow)
                await Task.Delay(SlowPause, context.RequestAborted);
        }
    }
}
