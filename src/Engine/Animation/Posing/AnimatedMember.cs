using System;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Brimhold.Engine;

/// <summary>A public field or property of a class as clips change it: up to four numbers, or a sprite.</summary>
internal abstract class AnimatedMember
{
    /// <summary>The member of that name, whatever its case; null when there is none or its type can't be animated.</summary>
    public static AnimatedMember? Find(Type type, string name)
    {
        if (type == typeof(GameObject) && name.Equals("active", StringComparison.OrdinalIgnoreCase))
            return new ActiveFlag();
        const BindingFlags flags = BindingFlags.Instance | BindingFlags.Public | BindingFlags.IgnoreCase;
        foreach (var found in type.GetMember(name, MemberTypes.Property | MemberTypes.Field, flags))
        {
            var value = found switch
            {
                PropertyInfo { GetMethod.IsPublic: true, SetMethod.IsPublic: true } property when property.GetIndexParameters().Length == 0 => property.PropertyType,
                FieldInfo { IsInitOnly: false } field => field.FieldType,
                _ => null,
            };
            if (value is null)
                continue;
            if (value == typeof(Sprite))
                return Make(typeof(SpriteMember<>), [type], found);
            if (IsNumbers(value.IsEnum ? value.GetEnumUnderlyingType() : value))
                return Make(typeof(NumberMember<,>), [type, value], found);
        }
        return null;
    }

    public virtual bool IsSprite => false;

    public virtual Vector4 Read(object target) => default;

    public virtual void Write(object target, Vector4 value)
    {
    }

    public virtual Sprite? ReadSprite(object target) => null;

    public virtual void WriteSprite(object target, Sprite? sprite)
    {
    }

    private static bool IsNumbers(Type type) =>
        type == typeof(float) || type == typeof(int) || type == typeof(bool) || type == typeof(double) || type == typeof(Color)
        || type == typeof(Vector2) || type == typeof(Vector3) || type == typeof(Vector4) || type == typeof(Quaternion) || type == typeof(Rect);

    private static AnimatedMember Make(Type kind, Type[] types, MemberInfo member) =>
        (AnimatedMember)Activator.CreateInstance(kind.MakeGenericType(types), new object[] { member })!;

    private sealed class ActiveFlag : AnimatedMember
    {
        public override Vector4 Read(object target) => new(((GameObject)target).ActiveSelf ? 1 : 0, 0);

        public override void Write(object target, Vector4 value) => ((GameObject)target).SetActive(value.x >= 0.5f);
    }
}

internal sealed class NumberMember<TOwner, T>(MemberInfo member) : AnimatedMember where TOwner : class where T : unmanaged
{
    private readonly MemberDoor<TOwner, T> door = new(member);

    public override Vector4 Read(object target)
    {
        var value = door.Get((TOwner)target);
        if (typeof(T) == typeof(float))
            return new Vector4(Unsafe.As<T, float>(ref value), 0);
        if (typeof(T) == typeof(double))
            return new Vector4((float)Unsafe.As<T, double>(ref value), 0);
        if (typeof(T) == typeof(bool))
            return new Vector4(Unsafe.As<T, bool>(ref value) ? 1 : 0, 0);
        if (typeof(T) == typeof(int) || typeof(T).IsEnum)
            return new Vector4(Unsafe.As<T, int>(ref value), 0);
        var parts = default(Vector4);
        Unsafe.As<Vector4, T>(ref parts) = value;
        return parts;
    }

    public override void Write(object target, Vector4 value)
    {
        T result = default;
        if (typeof(T) == typeof(double))
            Unsafe.As<T, double>(ref result) = value.x;
        else if (typeof(T) == typeof(bool))
            Unsafe.As<T, bool>(ref result) = value.x >= 0.5f;
        else if (typeof(T) == typeof(int) || typeof(T).IsEnum)
            Unsafe.As<T, int>(ref result) = (int)MathF.Round(value.x);
        else
            result = Unsafe.As<Vector4, T>(ref value);
        door.Set((TOwner)target, result);
    }
}

internal sealed class SpriteMember<TOwner>(MemberInfo member) : AnimatedMember where TOwner : class
{
    private readonly MemberDoor<TOwner, Sprite?> door = new(member);

    public override bool IsSprite => true;

    public override Sprite? ReadSprite(object target) => door.Get((TOwner)target);

    public override void WriteSprite(object target, Sprite? sprite) => door.Set((TOwner)target, sprite);
}

/// <summary>Gets and sets a field or property at about the cost of doing it in code.</summary>
internal sealed class MemberDoor<TOwner, T> where TOwner : class
{
    private readonly Func<TOwner, T>? get;
    private readonly Action<TOwner, T>? set;
    private readonly nint distance;

    public MemberDoor(MemberInfo member)
    {
        if (member is PropertyInfo property)
        {
            get = property.GetMethod!.CreateDelegate<Func<TOwner, T>>();
            set = property.SetMethod!.CreateDelegate<Action<TOwner, T>>();
        }
        else
        {
            distance = FieldPlace.Distances(typeof(TOwner), [(FieldInfo)member])[0];
        }
    }

    public T Get(TOwner target) => get is null ? FieldPlace.At<T>(ref FieldPlace.Start(target), distance) : get(target);

    public void Set(TOwner target, T value)
    {
        if (set is null)
            FieldPlace.At<T>(ref FieldPlace.Start(target), distance) = value;
        else
            set(target, value);
    }
}
