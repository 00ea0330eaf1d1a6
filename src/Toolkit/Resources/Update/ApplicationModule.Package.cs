/*
 * Takes the client from a known update to a package that the system's installer has, one step per
 * _state. RunAppUpdate starts the step that the current state allows. UpdatePackage, called each
 * frame, takes up what has finished: the size request, then the download, then the hand-over to
 * the installer. The size has to be known first, because DownloadPackage judges by it what already
 * lies on disk. Failures go through Fail, which stores the reason and reports the error state.
 */
using System;
using System.IO;
using System.Net.Http;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Engine;
using Quarn.Modular.Update;

namespace Brimhold.Toolkit.Resources;

// Replaces the client itself: through the store's page, or by a package that is downloaded and handed to the system's installer.
public partial class ApplicationModule
{
    /// <summary>
    /// Not null while the size is being asked for. OnUpdate takes that as a check still at work,
    /// and RunAppUpdate doesn't ask a second time.
    /// </summary>
    private Task<long>? sizeRequest;
    private HttpFileDown? _httpFile;
    private long _appUpdateSize;
    private bool handedOver;

    public long GetUpdateAppSize() => _appUpdateSize;
    /// <summary>
    /// Falls back to 0 as soon as DropPackage lets the download go, after success as well as after
    /// an error; the progress does the same.
    /// </summary>
    public long GetUpdateAppDownSize() => _httpFile?.BytesReceived ?? 0;
    public float GetUpdateAppProgress() => _httpFile?.Progress ?? 0;

    public void RunAppUpdate()
    {
        // A guard holds for both states of its case. With jumpAppStore set, APP_VER_NEED_MINTIP
        // opens the store; without it, the same state goes on to the size request. A state without
        // a case does nothing.
        switch (_state)
        {
            case UpdateEventType.APP_VER_NEED_MINTIP or UpdateEventType.APP_VER_JUMP_STORE when _config is { jumpAppStore: true }:
                _log?.InfoFormat(" run app Update, jump AppStore:{0}", _config.appUrl);
                Application.OpenAddress(_config.appUrl);
                break;
            // Reached when _config no longer asks for the store: a later answer may have replaced
            // it since Decide.
            case UpdateEventType.APP_VER_JUMP_STORE:
                Fail(UpdateEventType.APP_VER_ERROR_DOWN, UpdateFault.Release);
                break;
            case UpdateEventType.APP_VER_NEED_MINTIP when sizeRequest == null:
                _log?.Info("app update step, mintip format http dowm,now get app file size");
                RequestPackageSize();
                break;
            case UpdateEventType.APP_VER_NEED_UPDATE when _httpFile == null:
                DownloadPackage();
                break;
        }
    }

    public bool InstallAPK(string path)
    {
        _log?.InfoFormat("开始进入应用整包安装流程， path:{0}", path);
        // Set before the attempt, so that UpdatePackage doesn't call this again in the next frame
        // while the state is still APP_VER_INSTALL_APK.
        handedOver = true;
        try
        {
            using var intents = new JavaClass("android.content.Intent");
            using var intent = new JavaObject("android.content.Intent", intents.GetStatic<string>("ACTION_VIEW"));
            // setFlags replaces all flags, so it has to come before ShareFile, which adds its read
            // and write grants.
            intent.Call("setFlags", intents.GetStatic<int>("FLAG_ACTIVITY_NEW_TASK"));
            using var file = new JavaObject("java.io.File", path);
            using var player = new JavaClass(GameActivity.PlayerClass);
            using var activity = player.GetStatic<JavaObject>("currentActivity");
            using var system = new JavaClass("android.os.Build$VERSION");
            // With SDK_INT 24 the file goes out as an address of the FileProvider, with 23 still
            // as a plain file address.
            using var uri = system.GetStatic<int>("SDK_INT") > 23 ? ShareFile(intents, intent, activity, file) : AddressOf(file);
            intent.Call("setDataAndType", uri, "application/vnd.android.package-archive");
            activity.Call("startActivity", intent);
            activity.Call("finish");
            return true;
        }
        catch (Exception e)
        {
            _log?.ErrorFormat("install app error: {0} - {1}", e.Message, e.StackTrace);
            Fail(UpdateEventType.APP_VER_ERROR_INSTALL, UpdateFault.Installer);
            return false;
        }
    }

    /// <summary>Newer systems let the installer read only what the client lends it.</summary>
    private static JavaObject ShareFile(JavaClass intents, JavaObject intent, JavaObject activity, JavaObject file)
    {
        using var provider = new JavaClass("android.support.v4.content.FileProvider");
        var uri = provider.CallStatic<JavaObject>("getUriForFile", activity, Application.Id + ".FileProvider", file);
        intent.Call("addFlags", intents.GetStatic<int>("FLAG_GRANT_READ_URI_PERMISSION"));
        intent.Call("addFlags", intents.GetStatic<int>("FLAG_GRANT_WRITE_URI_PERMISSION"));
        return uri;
    }

    private static JavaObject AddressOf(JavaObject file)
    {
        using var addresses = new JavaClass("android.net.Uri");
        return addresses.CallStatic<JavaObject>("fromFile", file);
    }

    /// <summary>The answer is taken up in a later frame.</summary>
    private void RequestPackageSize() => sizeRequest = PackageSize(_config!.appUrl);

    /// <summary>
    /// Being async, it keeps each failure in the task, even that of a refused address, and
    /// UpdatePackage finds it there. When the time limit strikes, the task is cancelled and its
    /// Exception is null.
    /// </summary>
    private static async Task<long> PackageSize(string url)
    {
        if (!UpdateWeb.IsSafe(url))
            throw new HttpRequestException($"A client is only taken by https, not from \"{url}\"");
        using var limit = new CancellationTokenSource(UpdateWeb.SilenceTimeout);
        // Returns once the headers are there, so the package isn't loaded just to learn its
        // length.
        using var answer = await UpdateWeb.Client.GetAsync(url, HttpCompletionOption.ResponseHeadersRead, limit.Token).ConfigureAwait(false);
        answer.EnsureSuccessStatusCode();
        return answer.Content.Headers.ContentLength ?? throw new HttpRequestException("The server doesn't tell the size");
    }

    private void DownloadPackage()
    {
        var present = new FileInfo(UpdateConfig.APK_DOWNLOAD_PATH);
        if (_appUpdateSize < 1)
        {
            Fail(UpdateEventType.APP_VER_ERROR_DOWN, UpdateFault.Release);
            return;
        }
        // For a size of 1000, a file of 1000 bytes goes straight to Install, one of 400 is
        // continued and one of 1200 is loaded anew.
        if (present.Exists && present.Length == _appUpdateSize)
        {
            _log?.InfoFormat("check app file is down finish:{0} - {1}", present.Length, _appUpdateSize);
            Install();
            return;
        }
        // Another package lies there when it is longer; there is nothing to go on with.
        var isPart = present.Exists && present.Length < _appUpdateSize;
        _log?.InfoFormat("downApkFile, url:{0}, downPath:{1}", _config!.appUrl, present.FullName);
        _httpFile = new HttpFileDown(_config!.appUrl, present.FullName, isPart, true);
        SetState(UpdateEventType.APP_VER_DOWN_APK);
    }

    private void UpdatePackage()
    {
        if (sizeRequest is { IsCompleted: true } size)
        {
            sizeRequest = null;
            if (size.IsCompletedSuccessfully)
            {
                // Stored before the state changes: the callback may call RunAppUpdate at once, and
                // DownloadPackage refuses a size below 1.
                _appUpdateSize = size.Result;
                SetState(UpdateEventType.APP_VER_NEED_UPDATE);
            }
            else
            {
                var error = size.Exception?.InnerException;
                _log?.ErrorFormat("get Update Apk Size Error: {0}, stack:{1}", error?.Message ?? "no answer", error?.StackTrace);
                Fail(UpdateEventType.APP_VER_ERROR_DOWN, UpdateFault.Connection);
            }
        }
        else if (_state == UpdateEventType.APP_VER_DOWN_APK)
        {
            if (_httpFile is null or { Cancelled: true } or { Error.Length: > 0 })
            {
                _log?.ErrorFormat("The new client can't be downloaded: {0}", _httpFile?.Error);
                // Read before DropPackage, which sets _httpFile to null.
                var reason = _httpFile is { CantStore: true } ? UpdateFault.Storage : UpdateFault.Connection;
                DropPackage();
                Fail(UpdateEventType.APP_VER_ERROR_DOWN, reason);
            }
            else if (_httpFile.IsDone)
            {
                DropPackage();
                Install();
            }
        }
        else if (_state == UpdateEventType.APP_VER_INSTALL_APK && !handedOver)
        {
            InstallAPK(UpdateConfig.APK_DOWNLOAD_PATH);
        }
    }

    /// <summary>
    /// Doesn't start the installer itself: UpdatePackage finds this state with handedOver cleared
    /// and calls InstallAPK.
    /// </summary>
    private void Install()
    {
        handedOver = false;
        SetState(UpdateEventType.APP_VER_INSTALL_APK);
    }

    private void DropPackage()
    {
        _httpFile?.Finish();
        _httpFile = null;
    }
}
