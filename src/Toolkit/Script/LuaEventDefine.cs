namespace Brimhold.Toolkit.Script;

/// <summary>The moments at which the client calls the scripts. These use the same numbers.</summary>
public enum LuaEventDefine
{
    ESCAPE = 1,
    APPLICATION_QUIT = 2,
    /// <summary>bool paused</summary>
    APPLICATION_PAUSE = 3,
    LUA_STOP = 4,
    APPLICATION_FOCUS = 5,
    /// <summary>long account id</summary>
    LUA_AutoLoginSucc = 6,
    /// <summary>uint command, ushort sequence, byte[] body; zeros may follow the body</summary>
    LUA_LSReceiverProcess = 7,
    /// <inheritdoc cref="LUA_LSReceiverProcess"/>
    LUA_GSReceiverProcess = 8,
    LUA_LSConnectedDone = 9,
    LUA_GSConnectedDone = 10,
    /// <summary>float progress; the integer 1 when loading is complete</summary>
    LoadingProcess = 11,
    /// <summary>The scripts answer with the usual sound of a button.</summary>
    CommonButtonClick = 12,
    LUA_GSConnectedFail = 13,
    /// <summary>string game id, long account id, string server address, int port, string signed key, string device id</summary>
    LUA_GetTivLoginInfo = 14,
    /// <summary>The phone's back key, here Escape.</summary>
    LUA_ExitGameForAndroid = 15,
    LUA_LoginConnectedDone = 16,
    /// <summary>string link by which the client was opened</summary>
    LUA_ShowUrl = 17,
    LUA_AgreementSigned = 18,
    LUA_ShowLoginExectionPanel = 19,
    LUA_CloseMaintinUI = 20,
    LUA_OnLSTIMEOUT = 21,
    LUA_CloseNetErrorPop = 22,
    /// <summary>short request number, string text, bool failed</summary>
    LUA_HttpDownLoad = 23,
    /// <summary>bool update needed</summary>
    LUA_CheckVersionRet = 24,
    /// <summary>Answer: character id, server id, character name.</summary>
    LUA_GetUserIdAndServerId = 25,
    /// <summary>int kind of message; answer: its text</summary>
    LUA_GetTivPurchseMessage = 26,
    LUA_GetCurrentSelectServerId = 27,
    /// <summary>int: 0 liked, 1 disliked, 2 feedback failed, 3 feedback sent, 4 rated in the store</summary>
    LUA_TivAppRate = 28,
    /// <summary>Answer: 1 lets the platform enter the game.</summary>
    LUA_CheckIsInLoginScene = 29,
    LUA_TivUpdateGameItems = 30,
    LUA_TivRefreshTshRes = 31,
    /// <summary>string message</summary>
    LUA_PurchaseInsteadOfSubscription = 32,
    /// <summary>int: 1 granted, 2 denied, 3 denied for good, 4 settings page opened</summary>
    LUA_PushPemissionCall = 33,
    /// <summary>string language code; answer: text</summary>
    LUA_GetLanguageStr = 34,
    /// <summary>int: 1 completed, 2 later, 3 quit, 4 failed to open; string survey key</summary>
    LUA_Survey = 35,
    /// <summary>int 0 and string message; or string error code and an empty string</summary>
    LUA_CDKEY = 36,
    /// <summary>int number, bool failed</summary>
    LUA_StorageUpload = 37,
    /// <summary>int number, bool failed, three strings, int status</summary>
    LUA_OpsStorageUpload = 38,
    /// <summary>string resource id, bool failed, string local path (only on success), int status</summary>
    LUA_OpsStorageDown = 39,
    /// <summary>int number, long, string reason</summary>
    LUA_OpsStorageLimit = 40,
    /// <summary>string table, string code name, string column; answer: the value</summary>
    LUA_GetTableAttValue = 41,
    /// <summary>int sound id</summary>
    LUA_CallAudio = 42,
    /// <summary>float height of the keyboard, 0 when hidden</summary>
    LUA_KeyBoardHeight = 43,
    /// <summary>string name of an interface of the scripts, then its own arguments</summary>
    LUA_CallLuaInterface = 44,
    /// <summary>uint, int, float, then up to five ints; or a list of arguments with an answer</summary>
    LUA_CallLuaCustomTypeInterface = 45,
    /// <summary>int cutscene, int status</summary>
    LUA_CutSceneStateChange = 46,
    /// <summary>string view, callback</summary>
    LUA_OpenView = 47,
    /// <summary>string view</summary>
    LUA_CloseView = 48,
    /// <summary>three floats of a position, int key, three floats of the point to check</summary>
    LUA_NotOverlayUIPos = 49,
    LUA_GuideGroupStatus = 50,
    LUA_GuideExecuteNode = 51,
    LUA_GuideCheckSign = 52,
    LUA_GuideAutoNextDo = 53,
}
