/*
 * Drives the check for a newer client and then the check for newer files, and shows both in one
 * bar and one message box. The services report each step to a callback, which stores it in
 * _curType; the buttons, the box and the bar all act on that value. Clicks and callbacks mostly
 * don't start the next check themselves but set a wish that Update serves at its next look. The
 * client check comes first, and the file check follows when it finishes or when the player
 * declines an advised client.
 */
using System;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Plateform;
using Quarn.Runtime.Util;

namespace Brimhold.Game.Startup;

// The steps of the two checks: what the player sees of them and is asked.
public partial class UpdateScene
{
    private const float BytesToMegabytes = 1 / 1024f * (1 / 1024f);

    /// <summary>
    /// The last step that either check has reported. The order of the enum counts: the client's
    /// steps must stay below ASSET_CHECK_BEGIN, since comparisons with it tell the two checks
    /// apart.
    /// </summary>
    private UpdateEventType _curType;
    private int _updateCount;

    // Wishes for the next look at the progress.
    private bool bRunAppUpdate;
    private bool bRunResUpdate;
    private bool bRunSkipUpdate;

    /// <summary>
    /// In bytes, set when the file check asks for a download. The bar, the question and the limit
    /// for silent downloads all use it.
    /// </summary>
    private long downTotalSize;

    /// <summary>The new client is only advised: whoever doesn't want to download it plays with the present one.</summary>
    private bool isOptional;
    /// <summary>
    /// Once an install step has come this stays true, also through later errors and retries.
    /// </summary>
    private bool hasNewContent;

    /// <summary>
    /// What a yes means depends on the last step. _onShowMsgBox also calls this itself, to accept a
    /// small download for the player.
    /// </summary>
    public void OnClickOK()
    {
        _log?.InfoFormat("On ClickOk  type:{0}", _curType);
        switch (_curType)
        {
            case UpdateEventType.APP_VER_NEED_UPDATE or UpdateEventType.APP_VER_NEED_MINTIP or UpdateEventType.APP_VER_JUMP_STORE:
                _appService.RunAppUpdate();
                break;
            case UpdateEventType.APP_VER_ERROR_CHECK or UpdateEventType.APP_VER_ERROR_DOWN or UpdateEventType.APP_VER_ERROR_INSTALL:
                // Must come before the wish is served, because Update reads the address only then.
                GameHelper.GameGenParam?.SwitchUrlAddress();
                bRunAppUpdate = true;
                MsgBox.CustomSetActive(false);
                break;
            case UpdateEventType.ASSET_NEED_UPDATE:
                // From here until the check finishes the player can't skip the download, and a new
                // file check compares the release with the packaged version.
                IsHotUpdateing = true;
                _assetsService.RunAssetsFileUpdate(DownType);
                break;
            case UpdateEventType.ASSET_ERROR_CHECK or UpdateEventType.ASSET_ERROR_DOWN or UpdateEventType.ASSET_ERROR_INSTALL
                when _assetsService.GetAssetsFileFault() == UpdateFault.Release:
                // Only another release helps. The configuration tells whether there is one.
                bRunAppUpdate = true;
                MsgBox.CustomSetActive(false);
                break;
            // Reached only for faults other than Release, so the guarded case above has to stay
            // first.
            case UpdateEventType.ASSET_ERROR_CHECK or UpdateEventType.ASSET_ERROR_DOWN or UpdateEventType.ASSET_ERROR_INSTALL:
                bRunResUpdate = true;
                break;
        }
    }

    public void OnClickCancle()
    {
        _log?.InfoFormat("On ClickCancle, type:{0}", _curType);
        switch (_curType)
        {
            // When skipping isn't allowed this falls to the default, and refusing quits the game.
            case UpdateEventType.ASSET_NEED_UPDATE when CanSkip():
                MsgBox.CustomSetActive(false);
                bRunSkipUpdate = true;
                break;
            // An advised client may have moved on to APP_VER_NEED_UPDATE by the time of the click;
            // isOptional still remembers that it can be declined.
            case UpdateEventType.APP_VER_NEED_MINTIP:
            case UpdateEventType.APP_VER_NEED_UPDATE when isOptional:
                MsgBox.CustomSetActive(false);
                _runAssetsUpdateCheck();
                break;
            default:
                OnClickQuit();
                break;
        }
    }

    public void OnClickQuit() => Application.Quit();

    protected override void Update()
    {
        if (_updateCount >= 1)
        {
            _updateCount--;
            return;
        }
        // The work is done in one frame, then as many frames as ProgressRefresh says are passed
        // over: with 3, every fourth frame does something.
        _updateCount = ProgressRefresh;
        // One look serves at most one wish, the client check before the file check and that before
        // skipping. The bar doesn't move in such a look.
        if (bRunAppUpdate)
        {
            bRunAppUpdate = false;
            _log?.Info("begin run app ver check");
            var param = GameHelper.GameGenParam!;
            var debug = UserDataManager.GetInt(DebugModeKey) == 1;
            _appService.RunAppVerCheck(param.GetUrlAddress(), param.CSVersion, _onUpdateAppStepCallBack, debug);
        }
        else if (bRunResUpdate)
        {
            bRunResUpdate = false;
            _log?.Info("begin run asset update check");
            _runAssetsUpdateCheck();
        }
        else if (bRunSkipUpdate)
        {
            bRunSkipUpdate = false;
            _setProgressValue(1, true);
            _assetsService.SkipAssetsFileUpdate();
            _skipToGame();
        }
        else
        {
            ShowProgress();
        }
    }

    private void ShowProgress()
    {
        switch (_curType)
        {
            // These steps have no size to measure, so the bar creeps by a fixed amount at each
            // look: from 0 it stands at about 30% after three.
            case UpdateEventType.APP_VER_CHECK_BEGIN or UpdateEventType.ASSET_CHECK_BEGIN:
                _setProgressValue(0.1f, true);
                break;
            case UpdateEventType.APP_VER_CHECK_FINISH or UpdateEventType.APP_VER_ERROR_CHECK or UpdateEventType.ASSET_CHECK_FINISH:
                _setProgressValue(1, true);
                break;
            case UpdateEventType.APP_VER_DOWN_APK:
                _setProgressValue(_appService.GetUpdateAppProgress(), false);
                Show(Tips1, "context_12", Megabytes(_appService.GetUpdateAppDownSize()), Megabytes(_appService.GetUpdateAppSize()));
                Show(Tips2, "context_10");
                break;
            case UpdateEventType.ASSET_DOWNLOAD:
                var down = _assetsService.GetUpdateAssetDownSize();
                // The division is done in double, as one of whole numbers would give 0 until the
                // end. 30 of 120 bytes gives 0.25; a total of 0 gives a full bar instead of a
                // division by zero, and a negative one an empty bar.
                _setProgressValue(downTotalSize < 0 ? 0 : downTotalSize == 0 ? 1 : (float)((double)down / downTotalSize), false);
                Show(Tips1, "context_12", Megabytes(down), Megabytes(downTotalSize));
                Show(Tips2, "context_9");
                break;
            case UpdateEventType.ASSET_INSTALL:
                _setProgressValue(0.04f, true);
                Show(Tips1, "context_15");
                break;
            case UpdateEventType.GAME_PRE_LOADER_BEGIN:
                _setProgressValue(0.1f, true);
                Show(Tips1, "context_18");
                break;
        }
    }

    /// <param name="add">Whether the value is added to what the bar shows.</param>
    private void _setProgressValue(float value, bool add)
    {
        if (ProFill == null)
            return;
        ProFill.FillAmount = add ? ProFill.FillAmount + value : value;
        // The fraction is cut off, not rounded: 0.996 shows as 99%.
        if (ProgressNum != null)
            ProgressNum.text = (int)(ProFill.FillAmount * 100) + "%";
    }

    /// <summary>
    /// Once the file check has begun, only a new APP_VER_CHECK_BEGIN gets through. That is how a
    /// retry after a Release fault returns to the client's steps.
    /// </summary>
    private void _onUpdateAppStepCallBack(UpdateEventType t)
    {
        // A player who has declined the new client doesn't wait for its size, which may come later.
        if (this == null || (_curType >= UpdateEventType.ASSET_CHECK_BEGIN && t != UpdateEventType.APP_VER_CHECK_BEGIN))
            return;
        _curType = t;
        // APP_VER_NEED_MINTIP sets this, a following APP_VER_NEED_UPDATE keeps it, and the start
        // of a new check clears it. Without a MINTIP before it, APP_VER_NEED_UPDATE leaves it
        // false and the client is required.
        isOptional = t == UpdateEventType.APP_VER_NEED_MINTIP || (isOptional && t != UpdateEventType.APP_VER_CHECK_BEGIN);
        switch (t)
        {
            case UpdateEventType.APP_VER_CHECK_FINISH:
                _setProgressValue(1, false);
                // Left to Update, so that the file check doesn't start inside the callback of the
                // client check.
                bRunResUpdate = true;
                break;
            case UpdateEventType.APP_VER_CHECK_BEGIN:
                _setProgressValue(0, false);
                _log?.InfoFormat("update app step, type:{0}", t);
                Show(GameTips, "context_11");
                break;
            default:
                _onShowMsgBox();
                break;
        }
    }

    private void _runAssetsUpdateCheck()
    {
        var packaged = GameHelper.GameGenParam!.InitResVersion;
        // The release has been taken back while it was being installed. What the client was delivered with need not be on offer.
        if (IsHotUpdateing && _appService.GetVersion() == packaged)
        {
            ClearUpdateData();
            IsHotUpdateing = false; // or each new attempt would drop what the one before has brought
        }
        _resPackService.UpdateResPackInfo();
        // The check, the size and the download all get the same DownType; they have to agree, or
        // the size shown would not be that of the download.
        _assetsService.RunAssetsFileCheck(packaged, _onUpdateResStepCallBack, DownType);
    }

    private void _onUpdateResStepCallBack(UpdateEventType t)
    {
        // Downloads go on in the game; their steps must not start it again.
        if (_curType == UpdateEventType.GAME_PRE_LOADER_BEGIN || this == null)
            return;
        _curType = t;
        hasNewContent |= t == UpdateEventType.ASSET_INSTALL;
        _log?.InfoFormat("update res step , type:{0}", t);
        switch (t)
        {
            case UpdateEventType.ASSET_CHECK_FINISH:
                IsHotUpdateing = false;
                _setProgressValue(1, true);
                // The variants and the bundle information are brought up to date before _runGame,
                // so that the game starts with what the check has left.
                _assetsService.CheckEnablePackAssetVariant();
                _assetBundleService.ReloadAssetBundleResInfo();
                _runGame();
                break;
            case UpdateEventType.ASSET_NEED_UPDATE:
                // Read before the box is chosen, since the size decides whether the player is
                // asked at all.
                downTotalSize = _assetsService.GetNeedUpdateAssetSize(DownType);
                _onShowMsgBox();
                break;
            case UpdateEventType.ASSET_CHECK_BEGIN:
                _setProgressValue(0, false);
                Show(GameTips, "context_11");
                break;
            default:
                _onShowMsgBox();
                break;
        }
    }

    private void _onShowMsgBox()
    {
        switch (_curType)
        {
            case UpdateEventType.APP_VER_NEED_UPDATE:
                AskForClient("context_6", Megabytes(_appService.GetUpdateAppSize()));
                break;
            case UpdateEventType.APP_VER_NEED_MINTIP:
                AskForClient("context_7");
                break;
            case UpdateEventType.APP_VER_JUMP_STORE:
                AskForClient("context_5");
                break;
            case UpdateEventType.APP_VER_ERROR_CHECK or UpdateEventType.APP_VER_ERROR_DOWN or UpdateEventType.APP_VER_ERROR_INSTALL
                or UpdateEventType.ASSET_ERROR_CHECK or UpdateEventType.ASSET_ERROR_DOWN or UpdateEventType.ASSET_ERROR_INSTALL:
                ShowButtons(retry: true);
                // Each service knows only its own fault, so the step decides which one is asked.
                Show(msgText, Advice(_curType < UpdateEventType.ASSET_CHECK_BEGIN ? _appService.GetUpdateAppFault() : _assetsService.GetAssetsFileFault()));
                Show(SureText, "context_13");
                MsgBox.CustomSetActive(true);
                break;
            // The limit is in kilobytes and included: with a limit of 2048, a download of
            // 2,097,152 bytes starts without a question.
            case UpdateEventType.ASSET_NEED_UPDATE when downTotalSize / 1024.0 <= TivGameProperty.Instance.GetSilentHotUpdateSize():
                // Drops a waiting file check, which Update would otherwise start while the
                // download runs.
                bRunResUpdate = false;
                OnClickOK();
                MsgBox.CustomSetActive(false);
                break;
            case UpdateEventType.ASSET_NEED_UPDATE:
                Ask("context_14", NameRefusal(CanSkip()), "context_6", Megabytes(downTotalSize));
                break;
            // Steps that ask nothing, such as APP_VER_DOWN_APK, ASSET_DOWNLOAD and ASSET_INSTALL,
            // take away a box that is still open.
            default:
                MsgBox.CustomSetActive(false);
                break;
        }
    }

    /// <summary>Content that has no words for the reason says that the realm can't be reached.</summary>
    private string Advice(UpdateFault reason) => Choose(reason switch
    {
        UpdateFault.Storage => "context_28",
        UpdateFault.Release => "context_29",
        UpdateFault.Installer => "context_30",
        _ => "",
    }, "context_17");

    /// <summary>Older content has only the general words.</summary>
    private string Choose(string key, string general) => updateTipDict.ContainsKey(key) ? key : general;

    /// <summary>Whoever can't play without what is offered leaves the game by refusing it.</summary>
    private string NameRefusal(bool canPlay) => canPlay ? "context_21" : Choose("context_32", "context_3");

    private void AskForClient(string message, params object[] values) =>
        Ask(Choose("context_31", "context_2"), NameRefusal(isOptional), message, values);

    /// <summary>
    /// Needs both the game's setting and that no download has been accepted yet. It decides the
    /// label of the refusing button as well as its effect, so the two agree.
    /// </summary>
    private static bool CanSkip() => TivGameProperty.Instance.IsCanSkipHotUpdate() && !IsHotUpdateing;

    private void Ask(string ok, string cancel, string message, params object[] values)
    {
        ShowButtons(retry: false);
        Show(msgTitle, "context_19");
        Show(msgText, message, values);
        Show(OkText, ok);
        Show(CancleText, cancel);
        MsgBox.CustomSetActive(true);
    }

    /// <summary>
    /// An error offers a single button and no title; a question has the title with OK and Cancel.
    /// </summary>
    private void ShowButtons(bool retry)
    {
        msgTitle?.GameObject.CustomSetActive(!retry);
        SureBtn.CustomSetActive(retry);
        OkBtn.CustomSetActive(!retry);
        CancleBtn.CustomSetActive(!retry);
    }

    /// <summary>Without such a text the label keeps what the template says.</summary>
    private void Show(Text? label, string key, params object[] values)
    {
        if (label == null || !updateTipDict.TryGetValue(key, out var text))
            return;
        // Text without values isn't formatted, so braces in it do no harm. The invariant culture
        // writes 1.5 with a point in every language.
        label.text = values.Length == 0 ? text : string.Format(CultureInfo.InvariantCulture, text, values);
    }

    /// <summary>
    /// 1,572,864 bytes give 1.5, and 5,300,000 give 5.05.
    /// </summary>
    private static float Megabytes(long bytes) => MathF.Round(bytes * BytesToMegabytes, 2);
}
