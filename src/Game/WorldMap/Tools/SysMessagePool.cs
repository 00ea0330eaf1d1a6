/*
 * Hands messages on in the order of posting. Records stay in one list, and the two queues pass
 * only their indices. Posting takes an idle index or grows the list; reading gives the index back.
 */
using System.Collections.Generic;

namespace OpenScripts.GameApp.LODMap.Tools.SysMessage;

public class SysMessageBase
{
    /// <summary>The record's own place in the pool.</summary>
    public int Id;
    public SysMessageTypes MessageId;
    public int Result;
    public object? MessageData;
}

/// <summary>Posted messages in records that are used again, so that a steady stream of them allocates nothing.</summary>
public class SysMessagePool
{
    private int MsgCount;
    private readonly List<SysMessageBase> MessageList = [];
    private readonly Queue<int> IdleQueue = new();
    private readonly Queue<int> PostQueue = new();

    public SysMessagePool()
    {
        // A 51st message waiting at once adds a record, which is then reused as well.
        for (var i = 0; i < 50; i++)
            IdleQueue.Enqueue(Add().Id);
    }

    public void PostMessage(SysMessageTypes SMT, int Result, object? aData)
    {
        var message = GetIdleSysMessage();
        (message.MessageId, message.Result, message.MessageData) = (SMT, Result, aData);
        PostQueue.Enqueue(message.Id);
    }

    /// <returns>false when none waits.</returns>
    public bool GetSysMessage(out SysMessageTypes SMT, out int Result, out object? aData)
    {
        if (!PostQueue.TryDequeue(out var id))
        {
            (SMT, Result, aData) = (SysMessageTypes.SMT_NONE, 0, null);
            return false;
        }
        var message = MessageList[id];
        (SMT, Result, aData) = (message.MessageId, message.Result, message.MessageData);
        // The idle record would otherwise keep the object alive until its next use.
        message.MessageData = null;
        // Its values are copied out by now, so the next post may overwrite it.
        IdleQueue.Enqueue(id);
        return true;
    }

    private SysMessageBase GetIdleSysMessage() => IdleQueue.TryDequeue(out var id) ? MessageList[id] : Add();

    private SysMessageBase Add()
    {
        // The id equals the index that the record gets below, so none may be removed from the
        // list.
        var message = new SysMessageBase { Id = MsgCount++ };
        MessageList.Add(message);
        return message;
    }
}
