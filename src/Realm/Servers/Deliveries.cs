using System;
using System.Collections.Generic;
using System.Linq;
using System.Threading;

namespace Brimhold.Realm.Servers;

/// <summary>
/// What players have paid for, and whether it has come. Each character counts his deliveries, and so does the order that brings one: a realm
/// that is killed in between delivers the rest at its next start, and nothing twice. Open to all threads.
/// </summary>
public sealed class Deliveries(Records records)
{
    /// <summary>That one order may bring.</summary>
    internal const int MostPieces = 100;

    private const string File = "orders";

    private readonly Lock gate = new();
    private readonly List<Order> orders = records.Read<Order>(File);

    /// <summary>All of them as they are now, the oldest first.</summary>
    public List<Order> Orders
    {
        get
        {
            lock (gate)
                return [.. orders.Select(order => order.Clone())];
        }
    }

    /// <returns>the order as it is now; null for one that isn't known</returns>
    internal Order? Find(string number)
    {
        lock (gate)
            return orders.Find(order => order.Number == number)?.Clone();
    }

    /// <summary>Books an order, unless it is known: then the first one counts, whoever brings it again.</summary>
    /// <returns>the order as it was booked, and whether that was now</returns>
    public (Order Order, bool IsNew) Book(Order order)
    {
        lock (gate)
        {
            if (orders.Find(other => other.Number == order.Number) is { } known)
                return (known.Clone(), false);
            orders.Add(order.Clone());
            Save();
            return (order, true);
        }
    }

    /// <summary>What the character hasn't got yet, in its order.</summary>
    /// <param name="received">How many deliveries he has had.</param>
    internal List<Order> Take(int server, string character, int received)
    {
        lock (gate)
        {
            var own = orders.FindAll(order => order.Server == server && order.Character == character);
            var last = own.Select(order => order.Delivery).DefaultIfEmpty().Max();
            var due = own.FindAll(order => order.Delivery == 0 && order.Due <= DateTimeOffset.UtcNow.ToUnixTimeMilliseconds());
            foreach (var order in due)
                order.Delivery = ++last;
            if (due.Count > 0)
                Save();
            return [.. own.Where(order => order.Delivery > received).OrderBy(order => order.Delivery)];
        }
    }

    /// <summary>Until when a subscription of the character lasts: seconds since 1970; 0 without one.</summary>
    internal long FavouredUntil(int server, string character)
    {
        lock (gate)
            return orders.Where(order => order.Server == server && order.Character == character).Select(order => order.End / 1000).DefaultIfEmpty().Max();
    }

    private void Save() => records.Write(File, orders);
}
