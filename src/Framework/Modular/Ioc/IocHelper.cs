using System;
using System.Collections.Generic;
using System.Reflection;

namespace Quarn.Modular.Ioc;

/// <summary>Fills the <see cref="Autowired"/> fields of objects from the repository.</summary>
public static class IocHelper
{
    private const BindingFlags Flag = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    // The marked fields of each class, looked up once. Creating one field's object may inject others, so nothing is shared between calls.
    private static readonly Dictionary<Type, FieldInfo[]> fieldInfos = [];

    /// <summary>
    /// Sets every marked field, the class's own first and then the inherited ones that are not private.
    /// A field whose type is not bound yet gets a new object, which is bound for later callers.
    /// </summary>
    public static void InjectIocContext(object instance)
    {
        foreach (var field in MarkedFields(instance.GetType()))
        {
            field.SetValue(instance, IoCRepository.Instance.Create(field.FieldType, field.FieldType));
            (instance as IInjectHandle)?.OnInjectDone();
        }
    }

    private static FieldInfo[] MarkedFields(Type type)
    {
        if (!fieldInfos.TryGetValue(type, out var marked))
        {
            marked = Array.FindAll(type.GetFields(Flag), f => f.IsDefined(typeof(Autowired), false));
            fieldInfos[type] = marked;
        }
        return marked;
    }
}
