using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Linq;
using System.Linq.Expressions;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Brimhold.Engine;

/// <param name="Vector">Set when the function gives the parts of such a vector, for the Lua side to put together.</param>
internal sealed record LuaMethod(LuaInvoker Invoke, Type? Vector = null);

/// <param name="Vector">The same for what <paramref name="Get"/> gives.</param>
internal sealed record LuaAccessors(LuaInvoker? Get, LuaInvoker? Set, Type? Vector = null);

internal sealed record LuaConstant(object? Value);

/// <summary>Finds members by name and compiles each into a function that reads its arguments from the stack and pushes its results.</summary>
internal static class LuaMembers
{
    private const BindingFlags Instance = BindingFlags.Public | BindingFlags.Instance;
    private const BindingFlags Static = BindingFlags.Public | BindingFlags.Static | BindingFlags.FlattenHierarchy;

    /// <summary>As many arguments the Lua side passes on to a function that gives a vector's parts.</summary>
    private const int MostForParts = 5;

    private static readonly ConcurrentDictionary<(nint method, Type type, bool inParts), LuaMethod> compiled = [];
    private static readonly ConcurrentDictionary<MemberInfo, LuaAccessors> compiledAccessors = [];
    private static readonly ConcurrentDictionary<LuaInvoker, MethodBase> sources = [];

    /// <returns>A <see cref="LuaMethod"/>, <see cref="LuaAccessors"/>, <see cref="LuaConstant"/> or nested type; null when there is none.</returns>
    public static object? Find(LuaHost host, Type type, string name, bool isStatic)
    {
        // By its other members a delegate gives away its target and makes calls that nobody has meant for scripts.
        if (typeof(Delegate).IsAssignableFrom(type) && (isStatic || name != nameof(Action.Invoke)))
            return isStatic ? null : FindOn(typeof(object), name, Instance);
        if (isStatic)
            return host.IsVisible(type) ? FindStatic(host, type, name) : null;
        foreach (var visible in VisibleParts(host, type))
        {
            if (FindOn(visible, name, Instance) is { } found)
                return found;
        }
        return null;
    }

    /// <summary>Of all that <see cref="Find"/> could find.</summary>
    public static IEnumerable<string> NamesOf(LuaHost host, Type type, bool isStatic) =>
        (isStatic ? [type] : VisibleParts(host, type)).SelectMany(part => part.GetMembers(isStatic ? Static : Instance))
            .Where(m => m is not (ConstructorInfo or EventInfo or MethodInfo { IsSpecialName: true })).Select(m => m.Name);

    /// <summary>A hidden class is used through what scripts may see of it.</summary>
    private static IEnumerable<Type> VisibleParts(LuaHost host, Type type)
    {
        var visible = type;
        while (!host.IsVisible(visible) && visible.BaseType is { } parent)
            visible = parent;
        if (visible != typeof(object) || type == typeof(object))
            yield return visible;
        if (visible != type || type.IsInterface)
        {
            foreach (var part in type.GetInterfaces().Where(host.IsVisible))
                yield return part;
        }
        yield return typeof(object);
    }

    private static object? FindStatic(LuaHost host, Type type, string name)
    {
        if (name == "new")
            return FindConstructors(type);
        if (type.IsEnum)
            return Enum.TryParse(type, name, out var value) && Enum.IsDefined(type, value) ? new LuaConstant(value) : FindOn(type, name, Static);
        if (type.GetNestedType(name) is { } nested && host.IsVisible(nested))
            return nested;
        return FindOn(type, name, Static);
    }

    private static LuaMethod? FindConstructors(Type type)
    {
        if (type.IsGenericTypeDefinition)
            return new LuaMethod(CloseType);
        if (type.IsAbstract)
            return null;
        var choices = type.GetConstructors().Where(CanCall).Select(c => new LuaOverload(c)).ToList();
        if (type.IsValueType)
            choices.Add(new LuaOverload(new LuaMethod(Default(type))));
        return LuaOverloads.Join(choices, false);

        static LuaInvoker Default(Type type)
        {
            var empty = RuntimeHelpers.GetUninitializedObject(type);
            return (host, state) =>
            {
                host.PushAny(state, empty);
                return 1;
            };
        }

        int CloseType(LuaHost host, nint state)
        {
            var arguments = new Type[LuaApi.Top(state)];
            for (var i = 0; i < arguments.Length; i++)
                arguments[i] = host.TypeAt(state, i + 1) ?? throw LuaRead.Mismatch(state, i + 1, "type");
            host.PushType(state, type.MakeGenericType(arguments));
            return 1;
        }
    }

    private static object? FindOn(Type type, string name, BindingFlags flags)
    {
        var members = type.GetMember(name, flags);
        switch (members.FirstOrDefault(m => m is FieldInfo or PropertyInfo))
        {
            case FieldInfo { IsLiteral: true } field:
                return new LuaConstant(field.GetRawConstantValue());
            case { } member:
                return compiledAccessors.GetOrAdd(member, CompileAccessors);
        }
        // The accessors of events and indexers are methods too, but are not listed by a plain search for members.
        var methods = members.OfType<MethodInfo>().ToList();
        if (methods.Count == 0)
            methods = [.. type.GetMethods(flags).Where(m => m.Name == name)];
        // A method that a derived class hides is still listed.
        var choices = methods.Where(CanCall)
            .GroupBy(m => string.Join(',', m.GetParameters().Select(p => p.ParameterType.ToString())) + '`' + m.GetGenericArguments().Length)
            .Select(same => same.MinBy(m => Distance(type, m.DeclaringType!))!)
            .Select(m => new LuaOverload(m)).ToList();
        return choices.Count == 0 ? null : LuaOverloads.Join(choices, !flags.HasFlag(BindingFlags.Static));
    }

    private static int Distance(Type type, Type ancestor)
    {
        var distance = 0;
        for (var current = type; current != null && current != ancestor; current = current.BaseType)
            distance++;
        return distance;
    }

    private static bool CanCall(MethodBase method) =>
        !method.IsDefined(typeof(HiddenFromScriptsAttribute)) &&
        (method is not MethodInfo { ReturnType: var result } || !result.IsByRef && IsHarmless(result)) &&
        method.GetParameters().All(p => IsHarmless(p.ParameterType));

    /// <summary>Neither an address nor anything else through which a script could reach into the process.</summary>
    private static bool IsHarmless(Type type)
    {
        while (type.HasElementType && !type.IsPointer)
            type = type.GetElementType()!;
        return type is { IsPointer: false, IsFunctionPointer: false, IsByRefLike: false } && type != typeof(nint) && type != typeof(nuint) &&
            (type == typeof(Type) || !typeof(ICustomAttributeProvider).IsAssignableFrom(type));
    }

    /// <param name="mayGiveParts">Whether a vector may come as its fields; see <see cref="LuaMethod.Vector"/>.</param>
    public static LuaMethod Compile(MethodBase method, bool mayGiveParts)
    {
        // The class of a vector is made with its operators, so these can't ask for it.
        var inParts = mayGiveParts && method is MethodInfo { IsSpecialName: false, ReturnType: var type } && LuaRecord.IsVector(type) &&
            method.GetParameters() is { Length: < MostForParts } parameters && parameters.All(p => !p.IsDefined(typeof(ParamArrayAttribute)) && (!p.ParameterType.IsByRef || p.IsIn));
        return compiled.GetOrAdd((method.MethodHandle.Value, method.DeclaringType!, inParts), static (key, m) => CompileMethod(m, key.inParts), method);
    }

    private static LuaMethod CompileMethod(MethodBase method, bool inParts)
    {
        var (host, state) = (Expression.Parameter(typeof(LuaHost)), Expression.Parameter(typeof(nint)));
        var (locals, steps, passed, returned) = (new List<ParameterExpression>(), new List<Expression>(), new List<Expression>(), new List<Expression>());
        var index = 0;
        Expression? self = null;
        if (method is MethodInfo { IsStatic: false })
            self = AddLocal(method.DeclaringType!, ReadSelf(method.DeclaringType!, host, state, ++index));
        foreach (var parameter in method.GetParameters())
        {
            var type = parameter.ParameterType.IsByRef ? parameter.ParameterType.GetElementType()! : parameter.ParameterType;
            if (parameter.IsDefined(typeof(ParamArrayAttribute)))
            {
                passed.Add(Expression.Call(typeof(LuaMembers), nameof(ReadRest), [type.GetElementType()!], host, state, Expression.Constant(++index)));
                continue;
            }
            var local = AddLocal(type, parameter.IsOut ? null : ReadParameter(parameter, type, host, state, ++index));
            passed.Add(local);
            if (parameter.ParameterType.IsByRef && !parameter.IsIn)
                returned.Add(local);
        }

        if (IsForeign(method.DeclaringType!.Assembly))
        {
            steps.AddRange(locals.Where(l => !l.Type.IsValueType && l.Type != typeof(string))
                .Select(l => Expression.Call(typeof(LuaMembers), nameof(RequireSound), null, host, l)));
        }
        Expression call = method is ConstructorInfo constructor ? Expression.New(constructor, passed) : Expression.Call(self, (MethodInfo)method, passed);
        if (call.Type == typeof(void))
        {
            steps.Add(call);
        }
        else
        {
            var result = AddLocal(call.Type, call);
            returned.InsertRange(0, IsTuple(result.Type) || inParts ? result.Type.GetFields().Select(f => Expression.Field(result, f)) : [result]);
        }
        steps.AddRange(returned.Select(value => Push(host, state, value)));
        steps.Add(Expression.Constant(returned.Count));
        var invoke = Expression.Lambda<LuaInvoker>(Expression.Block(locals, steps), host, state).Compile();
        sources[invoke] = method;
        return new LuaMethod(invoke, inParts ? ((MethodInfo)method).ReturnType : null);

        ParameterExpression AddLocal(Type type, Expression? value)
        {
            var local = Expression.Variable(type);
            locals.Add(local);
            if (value != null)
                steps.Add(Expression.Assign(local, value));
            return local;
        }
    }

    /// <summary>
    /// Says for a call that has failed by a missing object which argument should have been there. Before the call nobody minds: many
    /// functions get along without what they ask for.
    /// </summary>
    public static LuaArgumentException? FindMissing(LuaHost host, nint state, LuaInvoker function)
    {
        if (!sources.TryGetValue((function.Target as LuaOverloads)?.ChosenFor(host, state) ?? function, out var method))
            return null;
        var index = method is MethodInfo { IsStatic: false } ? 1 : 0;
        foreach (var parameter in method.GetParameters().Where(p => !p.IsOut))
        {
            var isGone = host.ObjectAt(state, ++index) is LuaHost.Loosened or EngineObject { IsDestroyed: true };
            var mayLack = parameter.IsOptional || parameter.IsDefined(typeof(ParamArrayAttribute));
            if ((isGone || !mayLack && LuaConverter.IsNothing(state, index)) && !parameter.ParameterType.IsValueType &&
                new NullabilityInfoContext().Create(parameter).WriteState == NullabilityState.NotNull)
                return Missing(host, state, index, parameter.ParameterType);
        }
        return null;
    }

    private static void RequireSound(LuaHost host, object? value)
    {
        if (value != null && host.IsSound?.Invoke(value) == false)
            throw new LuaUsageException("the value is nested too deeply");
    }

    private static bool IsTuple(Type type) => type.IsValueType && typeof(ITuple).IsAssignableFrom(type) && type.GetGenericArguments().Length is > 0 and < 8;

    private static LuaAccessors CompileAccessors(MemberInfo member)
    {
        var (host, state) = (Expression.Parameter(typeof(LuaHost)), Expression.Parameter(typeof(nint)));
        var field = member as FieldInfo;
        var property = member as PropertyInfo;
        var type = field?.FieldType ?? property!.PropertyType;
        if (type.IsByRef || !IsHarmless(type) || member.IsDefined(typeof(HiddenFromScriptsAttribute)) || property?.GetIndexParameters().Length > 0)
            return new LuaAccessors(null, null);
        var isStatic = field?.IsStatic ?? property!.GetAccessors()[0].IsStatic;
        var self = isStatic ? null : Expression.Variable(member.DeclaringType!);
        var target = field != null ? Expression.Field(self, field) : Expression.Property(self, property!);
        var findSelf = self == null ? (Expression)Expression.Empty() : Expression.Assign(self, ReadSelf(self.Type, host, state, 1));
        ParameterExpression[] locals = self == null ? [] : [self];

        var canRead = property == null || property.GetMethod is { IsPublic: true };
        // A structure's field would change in a copy only.
        var canWrite = self?.Type.IsValueType != true && (field is { IsInitOnly: false } ||
            property?.SetMethod is { IsPublic: true } setter && !setter.ReturnParameter.GetRequiredCustomModifiers().Contains(typeof(IsExternalInit)));
        var isVector = canRead && LuaRecord.IsVector(type);
        var parts = isVector ? LuaRecord.Fields(type) : [];
        var whole = Expression.Variable(type);
        return new LuaAccessors(
            isVector ? Lambda([findSelf, Expression.Assign(whole, target), .. parts.Select(f => Push(host, state, Expression.Field(whole, f))), Expression.Constant(parts.Length)])
            : canRead ? Lambda([findSelf, Push(host, state, target), Expression.Constant(1)]) : null,
            canWrite ? Lambda([findSelf, Expression.Assign(target, ReadValue()), Expression.Constant(0)]) : null,
            isVector ? type : null);

        Expression ReadValue()
        {
            var index = isStatic ? 1 : 2;
            var read = Read(type, host, state, Expression.Constant(index));
            var nullability = new NullabilityInfoContext();
            return IsNeeded(member, type, field != null ? nullability.Create(field) : nullability.Create(property!)) ? Need(host, state, index, type, read) : read;
        }

        LuaInvoker Lambda(Expression[] steps) => Expression.Lambda<LuaInvoker>(Expression.Block([.. locals, whole], steps), host, state).Compile();
    }

    private static Expression ReadSelf(Type type, Expression host, Expression state, int index) => type.IsPrimitive || LuaRecord.Fits(type)
        ? Read(type, host, state, Expression.Constant(index))
        : Expression.Call(typeof(LuaMembers), nameof(ReadSelf), [type], host, state);

    private static T ReadSelf<T>(LuaHost host, nint state)
    {
        // A structure that scripts have as a table still has members of its base types, such as ToString.
        var value = host.ObjectAt(state, 1) ?? (host.RecordAt(state, 1) is { } record ? LuaConverter.For(record).ReadBoxed(host, state, 1) : null);
        return value switch
        {
            T self => self,
            LuaHost.Loosened => throw new LuaUsageException("the object has been destroyed"),
            _ => throw LuaRead.Mismatch(state, 1, LuaRead.NameOf(typeof(T))),
        };
    }

    private static Expression ReadParameter(ParameterInfo parameter, Type type, Expression host, Expression state, int index)
    {
        var read = type == typeof(string) && IsForeign(parameter.Member.DeclaringType!.Assembly)
            ? Expression.Call(typeof(LuaRead), nameof(LuaRead.FlatString), null, state, Expression.Constant(index))
            : Read(type, host, state, Expression.Constant(index));
        if (!parameter.HasDefaultValue && IsNeeded(parameter.Member, type, new NullabilityInfoContext().Create(parameter)))
            return Need(host, state, index, type, read);
        if (!parameter.HasDefaultValue)
            return read;
        var value = parameter.DefaultValue switch
        {
            null => Expression.Default(type),
            { } given when type.IsEnum => Expression.Constant(Enum.ToObject(type, given), type),
            { } given when type.IsInstanceOfType(given) => Expression.Constant(given, type),
            _ => (Expression)Expression.Default(type),
        };
        return Expression.Condition(IsNothing(state, Expression.Constant(index)), value, read);
    }

    /// <summary>
    /// Whether nothing can't be given for it. The engine keeps much of what it gets for later in the frame, where a missing object would do
    /// more harm than here. The game's own operations decide themselves, since scripts rely on what many of them do without an object.
    /// </summary>
    private static bool IsNeeded(MemberInfo member, Type type, NullabilityInfo value) =>
        !type.IsValueType && type != typeof(string) && type != typeof(object) && value.WriteState == NullabilityState.NotNull &&
        member.DeclaringType!.Assembly == typeof(LuaMembers).Assembly;

    private static Expression Need(Expression host, Expression state, int index, Type type, Expression read) =>
        Expression.Call(typeof(LuaMembers), nameof(Need), [type], host, state, Expression.Constant(index), read);

    private static T Need<T>(LuaHost host, nint state, int index, T? value) where T : class => value ?? throw Missing(host, state, index, typeof(T));

    private static LuaArgumentException Missing(LuaHost host, nint state, int index, Type type) => new(index,
        $"{LuaRead.NameOf(type)} expected, got {(LuaConverter.IsNothing(state, index) ? "nothing" : "a destroyed object")}");

    /// <summary>Whether it is a library, neither of the runtime nor made for this engine.</summary>
    private static bool IsForeign(Assembly assembly) =>
        assembly != typeof(object).Assembly && assembly != typeof(LuaMembers).Assembly &&
        !assembly.GetReferencedAssemblies().Any(a => a.Name == typeof(LuaMembers).Assembly.GetName().Name);

    private static Expression IsNothing(Expression state, Expression index) =>
        Expression.Call(typeof(LuaConverter), nameof(LuaConverter.IsNothing), null, state, index);

    /// <summary>Plain numbers are read by a direct call, everything else through the converter of its type.</summary>
    public static Expression Read(Type type, Expression host, Expression state, Expression index)
    {
        if (!type.IsEnum && typeof(LuaRead).GetMethod(Type.GetTypeCode(type).ToString()) is { } direct && direct.ReturnType == type && type.IsPrimitive)
            return Expression.Call(direct, state, index);
        return Expression.Invoke(Expression.Field(null, typeof(LuaConverter<>).MakeGenericType(type), "Read"), host, state, index);
    }

    public static Expression Push(Expression host, Expression state, Expression value)
    {
        switch (value.Type.IsEnum ? TypeCode.Object : Type.GetTypeCode(value.Type))
        {
            case TypeCode.Single or TypeCode.Double:
                return Expression.Call(typeof(LuaMembers), nameof(PushNumber), null, state, Expression.Convert(value, typeof(double)));
            case TypeCode.SByte or TypeCode.Byte or TypeCode.Int16 or TypeCode.UInt16 or TypeCode.Int32 or TypeCode.UInt32 or TypeCode.Int64:
                return Expression.Call(typeof(LuaMembers), nameof(PushInteger), null, state, Expression.Convert(value, typeof(long)));
            default:
                return Expression.Invoke(Expression.Field(null, typeof(LuaConverter<>).MakeGenericType(value.Type), "Push"), host, state, value);
        }
    }

    private static void PushNumber(nint state, double value) => LuaApi.PushNumber(state, value);

    private static void PushInteger(nint state, long value) => LuaApi.PushInteger(state, value);

    /// <summary>What is left of the arguments; a single array stands for all of them.</summary>
    private static T[] ReadRest<T>(LuaHost host, nint state, int index)
    {
        var count = Math.Max(0, LuaApi.Top(state) - index + 1);
        if (count == 1 && host.ObjectAt(state, index) is T[] array)
            return array;
        var rest = new T[count];
        for (var i = 0; i < count; i++)
            rest[i] = LuaConverter<T>.Read(host, state, index + i);
        return rest;
    }
}
