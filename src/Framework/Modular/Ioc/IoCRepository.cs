using System;
using Brimhold.Engine;
using Quarn.Base;
using Quarn.Runtime;
using Quarn.Runtime.Collections.Map;

namespace Quarn.Modular.Ioc;

/// <summary>The client's shared objects by type, as a rule a service under its interface. It holds the objects but does not end them.</summary>
public class IoCRepository : TSingleton<IoCRepository>
{
    private Map<Type, object?> maps = null!;

    protected override void OnInit() => maps = new HashMap<Type, object?>();

    protected override void OnDispose()
    {
        maps.Clear();
        maps = null!;
    }

    /// <returns>null when nothing is bound under <typeparamref name="M"/>.</returns>
    public M? Get<M>() => (M?)Get(typeof(M));

    public void Bind<M>(object? instance) => maps[typeof(M)] = instance;

    public void UnBind<M>() => maps.Remove(typeof(M));

    /// <summary>
    /// The object bound under <paramref name="bindType"/>; without one, a new initialised <paramref name="targetType"/>, which is bound there.
    /// </summary>
    public object Create(Type bindType, Type targetType)
    {
        if (Get(bindType) is { } bound)
            return bound;
        var created = Activator.CreateInstance(targetType, nonPublic: true)!;
        (created as IInit)?.Init();
        maps[bindType] = created;
        return created;
    }

    private object? Get(Type type)
    {
        if (!maps.TryGetValue(type, out var bound))
            return null;
        if (bound == null)
            EngineLog.Write("++++++ map null");
        return bound;
    }
}
