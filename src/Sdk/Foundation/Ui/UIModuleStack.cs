/*
 * Keeps the open panels in four lists and answers who gets the back key and in what order panels
 * close. Nearly all access goes through TopFirst, which first drops destroyed entries. The key
 * travels from critical down to other and from newest to oldest, while CloseAll runs the opposite
 * way.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>The open panels by priority, each list in the order of showing.</summary>
internal sealed class UIModuleStack
{
    private const string TAG = "UIModuleStack";

    private readonly List<ORNUIStackManagementHandler> critical = [], priority = [], normal = [], other = [];

    /// <summary>
    /// The array is new on each read but holds the real lists: reordering it is harmless, changing
    /// a list in it is not.
    /// </summary>
    private List<ORNUIStackManagementHandler>[] TopFirst
    {
        get
        {
            // A screen that went with its scene has told nobody.
            List<ORNUIStackManagementHandler>[] lists = [critical, priority, normal, other];
            foreach (var list in lists)
                list.RemoveAll(handler => handler is EngineObject { IsDestroyed: true });
            return lists;
        }
    }

    public bool IsEmpty
    {
        get
        {
            var isEmpty = Array.TrueForAll(TopFirst, list => list.Count == 0);
            FoundationLog.Debug(TAG, $"IsEmpty ——> {other.Count} - {normal.Count} - {priority.Count} - {critical.Count}");
            return isEmpty;
        }
    }

    /// <summary>
    /// Invalid and unknown values land in the list that is asked last for the back key.
    /// </summary>
    public void Add(ORNUIStackManagementHandler handler) => (handler.GetUIPriority() switch
    {
        ORNUIPriority.Normal => normal,
        ORNUIPriority.Priority => priority,
        ORNUIPriority.Critical => critical,
        _ => other,
    }).Add(handler);

    /// <summary>A panel that was added twice is still there once.</summary>
    public void Remove(ORNUIStackManagementHandler handler)
    {
        // Searches all lists, so a panel is found even if its priority has changed since it was
        // added.
        foreach (var list in TopFirst)
            list.Remove(handler);
    }

    /// <returns>whether a panel took the key</returns>
    public bool HandleBackKey() => Array.Exists(TopFirst, HandleBackKey);

    public void CloseAll()
    {
        var lists = TopFirst;
        Array.Reverse(lists);
        foreach (var list in lists)
        {
            // The copy allows a panel to take itself out of the list while it closes.
            foreach (var handler in list.ToArray())
                handler.CloseUI();
        }
    }

    private static bool HandleBackKey(List<ORNUIStackManagementHandler> list)
    {
        // With A shown before B, B is asked first; if it returns null, A gets the key. The walk
        // uses a copy, and a panel that has left the list meanwhile is skipped.
        ORNUIStackManagementHandler[] newestLast = [.. list];
        for (var i = newestLast.Length - 1; i >= 0; i--)
        {
            var handler = newestLast[i];
            if (!list.Contains(handler) || handler.GetUIBackKeyHandler() is not { } goBack)
                continue;
            try
            {
                goBack();
            }
            catch (Exception e)
            {
                FoundationLog.Error(TAG, $"HandleBackKey {handler.GetUITransform()?.Name} got an exception: {e.Message}");
            }
            // A handler that threw counts as having taken the key, so the panel below doesn't
            // react to it too.
            return true;
        }
        return false;
    }
}
