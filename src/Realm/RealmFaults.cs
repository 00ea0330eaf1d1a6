using System;
using System.Collections.Generic;
using System.Threading;

namespace Brimhold.Realm;

public enum RealmFault
{
    /// <summary>A few kilobytes each second.</summary>
    Slow,

    /// <summary>No answer at all.</summary>
    Silent,

    /// <summary>Status 503.</summary>
    Refuse,

    /// <summary>The connection ends in the middle of the file.</summary>
    Cut,

    /// <summary>Half of the file, and then nothing more on an open connection.</summary>
    Stall,

    /// <summary>A changed byte.</summary>
    Damage,

    /// <summary>The file without its last byte, as if it were whole.</summary>
    Short,

    /// <summary>
    /// For purchases that are brought to the payment gateway, as are the next two, and for gift codes: they are taken, and the connection breaks
    /// before anybody can say so.
    /// </summary>
    Unheard,

    /// <summary>The answer stands there twice, one behind the other.</summary>
    Twice,

    /// <summary>The goods come later.</summary>
    Processing,
}

/// <summary>Lets requests and messages go wrong, so that a client can show how it takes it. Open to all threads.</summary>
public sealed class RealmFaults
{
    private readonly Lock gate = new();
    private readonly List<Rule> rules = [];

    private sealed class Rule(RealmFault fault, string path, int times)
    {
        public RealmFault Fault => fault;
        public string Path => path;
        public int Times = times;
    }

    /// <param name="path">A part of the paths that are concerned; empty for all.</param>
    /// <param name="times">How many requests it hits.</param>
    public void Add(RealmFault fault, string path = "", int times = int.MaxValue)
    {
        lock (gate)
            rules.Add(new Rule(fault, path, times));
    }

    public void Clear()
    {
        lock (gate)
            rules.Clear();
    }

    internal RealmFault? Take(string path) => Take(path, fault => fault < RealmFault.Unheard);

    /// <summary>For a purchase that has reached the payment gateway.</summary>
    internal RealmFault? TakeOrderFault(string path) => Take(path, fault => fault >= RealmFault.Unheard);

    private RealmFault? Take(string path, Predicate<RealmFault> isMeant)
    {
        lock (gate)
        {
            var rule = rules.Find(r => r.Times > 0 && isMeant(r.Fault) && path.Contains(r.Path, StringComparison.Ordinal));
            if (rule == null)
                return null;
            rule.Times--;
            return rule.Fault;
        }
    }
}
