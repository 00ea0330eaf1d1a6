using System;

namespace Brimhold.Engine;

/// <summary>Something that moves on once per frame.</summary>
internal interface IStepped
{
    /// <summary>The list's own; -1 outside of it.</summary>
    int StepSlot { get; set; }

    void Step();
}

/// <summary>Something that shows in the same frame what was played on it after its step.</summary>
internal interface IShownLate
{
    void ShowLate();
}

/// <summary>
/// Steps its members in the order of their joining. They may join and leave while it does: a new one has its first step in
/// the next frame. A failure is logged and ends only that step.
/// </summary>
internal sealed class StepList<T> where T : class, IStepped
{
    private T?[] members = new T?[16];
    private int count;
    private bool holes;

    public int Count => count;

    public void Add(T member)
    {
        if (member.StepSlot >= 0)
            return;
        if (count == members.Length)
            Array.Resize(ref members, count * 2);
        member.StepSlot = count;
        members[count++] = member;
    }

    public void Remove(T member)
    {
        if (member.StepSlot < 0)
            return;
        members[member.StepSlot] = null;
        member.StepSlot = -1;
        holes = true;
    }

    /// <summary>Null where a member has left since the last step.</summary>
    public ReadOnlySpan<T?> Members => members.AsSpan(0, count);

    public void Step()
    {
        var end = count;
        for (var i = 0; i < end; i++)
        {
            try
            {
                // Entering the guard once for many members costs less than once for each.
                for (; i < end; i++)
                    members[i]?.Step();
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"animating {members[i]?.ToString() ?? typeof(T).Name}");
            }
        }
        if (holes)
            Compact();
    }

    public void Clear()
    {
        foreach (var member in Members)
        {
            if (member is not null)
                member.StepSlot = -1;
        }
        Array.Clear(members);
        count = 0;
        holes = false;
    }

    private void Compact()
    {
        var kept = 0;
        for (var i = 0; i < count; i++)
        {
            if (members[i] is not { } member)
                continue;
            members[kept] = member;
            member.StepSlot = kept++;
        }
        Array.Clear(members, kept, count - kept);
        count = kept;
        holes = false;
    }
}
