using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Quarn.Base;
using Quarn.Runtime;
using Quarn.Runtime.Collections;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Resources;

/// <summary>One file that scripts want. They could have it written anywhere if they got hold of this.</summary>
[HiddenFromScripts]
public class FileDownItem : IClear
{
    public const int Waiting = -1, Loading = 0, Done = 100;

    public string Url = "";
    public string Path = "";
    public int Uid;

    /// <summary><see cref="Waiting"/> also after a failure.</summary>
    public int Result = Waiting;

    public void Clear() => (Url, Path, Uid, Result) = ("", "", 0, Waiting);
}

/// <summary>
/// Downloads files for the scripts into the player's data folder, one at a time and the latest request first, and reads and writes files
/// there. A file is there only when it is complete.
/// </summary>
public partial class FileDownMgr : MonoSingleton<FileDownMgr>
{
    private readonly Dictionary<int, FileDownItem> _itemMap = [];
    private readonly Stack<int> _downStack = [];
    private int _curUid, _uidIndex;
    private HttpFileDown? _httpFile;
    private Action<int, int>? _fileComplete;

    /// <returns>The request's number; 0 when the file is there already.</returns>
    public int RequestFileDown(string url, string path, string fileName)
    {
        var file = GetFileFullPath(PathHelper.Combine(path, fileName));
        Directory.CreateDirectory(GetFileFullPath(path));
        if (File.Exists(file))
            return 0;
        var item = ClassPoolMgr.AutoCreate<FileDownItem>();
        (item.Url, item.Path, item.Uid) = (url, file, ++_uidIndex);
        _itemMap[item.Uid] = item;
        _downStack.Push(item.Uid);
        return item.Uid;
    }

    /// <returns>
    /// From 0 to 1 how much has come, and 100 when the file is there. -1 is waiting or has failed, -2 has just failed or is about to begin, -3 isn't known.
    /// </returns>
    public float GetDownState(int uid)
    {
        if (!_itemMap.TryGetValue(uid, out var item))
            return -3;
        if (uid != _curUid)
            return item.Result;
        return _httpFile is { Cancelled: false, Error: "" } file ? Math.Min(file.Progress, 1) : -2;
    }

    public void ClearAllTask()
    {
        End();
        _downStack.Clear();
        foreach (var item in _itemMap.Values)
            ClassPoolMgr.Recycle(item);
        _itemMap.Clear();
    }

    /// <param name="callback">Gets the request's number, and 1 when the file is there or 0 when it has failed.</param>
    public void BindFileComplete(Action<int, int>? callback) => _fileComplete = callback;

    public void UnBindFileComplete() => _fileComplete = null;

    public void CallFileComplete(int id, int result) => _fileComplete?.Invoke(id, result);

    protected override void OnDispose()
    {
        ClearAllTask();
        UnBindFileComplete();
        base.OnDispose();
    }

    protected override void Update()
    {
        if (_httpFile is null)
            StartNext();
        else
            Check(_httpFile);
    }

    private void StartNext()
    {
        _curUid = _downStack.TryPop(out var uid) ? uid : 0;
        if (!_itemMap.TryGetValue(_curUid, out var item))
            return;
        if (File.Exists(item.Path))
        {
            item.Result = FileDownItem.Done;
            return;
        }
        item.Result = FileDownItem.Loading;
        _httpFile = new HttpFileDown(item.Url, item.Path + UpdateWeb.PartSuffix, false, true);
        Log.Info($"[HttpFileDown] Start! URL={item.Url}, PATH={item.Path}");
    }

    private void Check(HttpFileDown file)
    {
        if (!file.Cancelled && file.Error.Length == 0 && !file.IsDone)
            return;
        var item = _itemMap[_curUid];
        var error = file.Error;
        file.Finish();
        if (file.Cancelled)
            Log.Debug("HTTP FILE DOWN TASK CANCEL!");
        else if (error.Length > 0 || !Keep(item, out error))
            EngineLog.Error($"The file {item.Url} can't be downloaded: {error}");
        else
            item.Result = FileDownItem.Done;
        if (item.Result == FileDownItem.Done)
            Log.Info($"[HttpFileDown] Finish! URL={item.Url}, PATH={item.Path}");
        else
            item.Result = FileDownItem.Waiting;
        // The callback may ask for this file's state, or for other files.
        var uid = _curUid;
        End();
        CallFileComplete(uid, item.Result == FileDownItem.Done ? 1 : 0);
    }

    private static bool Keep(FileDownItem item, out string error)
    {
        try
        {
            File.Move(item.Path + UpdateWeb.PartSuffix, item.Path, true);
            error = "";
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            error = e.Message;
            return false;
        }
    }

    /// <summary>Closes the present download. What has come of one that did not finish is gone.</summary>
    private void End()
    {
        if (_httpFile is not null)
        {
            _httpFile.Cancel();
            FileHelper.DeleteFile(_itemMap[_curUid].Path + UpdateWeb.PartSuffix);
        }
        (_httpFile, _curUid) = (null, 0);
    }
}
