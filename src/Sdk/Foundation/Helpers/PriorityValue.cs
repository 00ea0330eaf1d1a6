using System.Collections.Generic;
using System.Linq;

namespace ORN.Base.Foundation.Helper;

/// <summary>A setting with several sources, of which the one with the highest priority counts. Null is a value like any other.</summary>
public sealed class PriorityValue<T>
{
    private const int CodeDefault = 10, LocalDefault = 20, Network = 30, UserCustomer = 100;

    private readonly Dictionary<int, T?> values = [];

    public void SetValue(T? value, int priority) => values[priority] = value;

    public void RemoveValue(int priority) => values.Remove(priority);

    public void SetCodeDefaultValue(T? value) => SetValue(value, CodeDefault);
    public void SetLocalDefaultValue(T? value) => SetValue(value, LocalDefault);
    public void SetNetworkValue(T? value) => SetValue(value, Network);

    /// <summary>The game's own choice, above all others.</summary>
    public void SetUserCustomerValue(T? value) => SetValue(value, UserCustomer);

    public T? GetValue() => values.Count == 0 ? default : values[values.Keys.Max()];
}
