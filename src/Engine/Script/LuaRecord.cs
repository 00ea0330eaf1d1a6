/*
 * Converts simple structures to Lua tables and back. Fits decides which types qualify; Reader and
 * Writer then build an expression tree for one type and compile it, so that later conversions need
 * no reflection. The compiled code calls the private helpers below, which are looked up by name
 * while the tree is built: a changed signature shows up there at run time, not when compiling.
 * Nested structures work through LuaConverter, which handles each field by its type.
 */
using System;
using System.Linq;
using System.Linq.Expressions;
using System.Reflection;

namespace Brimhold.Engine;

/// <summary>Structures whose public fields are all there is, such as vectors: scripts get them as tables with these fields.</summary>
internal static class LuaRecord
{
    /// <summary>
    /// Includes non-public fields so that Fits can see them and turn the type down; otherwise
    /// hidden state would be lost in the table.
    /// </summary>
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>
    /// Fields must be writable because Reader assigns them one by one. A structure without fields
    /// is refused, as is one with an auto-property, whose backing field is private.
    /// </summary>
    public static bool Fits(Type type) =>
        type is { IsValueType: true, IsPrimitive: false, IsEnum: false, IsByRefLike: false, ContainsGenericParameters: false } &&
        Nullable.GetUnderlyingType(type) == null && type.GetFields(Own) is { Length: > 0 } fields && fields.All(f => f is { IsPublic: true, IsInitOnly: false });

    public static FieldInfo[] Fields(Type type) => type.GetFields(Own);

    /// <summary>Floats that add and scale field by field, so that Lua can do the sums itself.</summary>
    public static bool IsVector(Type type) =>
        Fits(type) && Fields(type).All(f => f.FieldType == typeof(float)) &&
        type.GetMethod("op_Addition", [type, type]) != null && type.GetMethod("op_Multiply", [type, typeof(float)]) != null &&
        type.GetConstructor([.. Fields(type).Select(f => f.FieldType)]) != null;

    public static Delegate Reader(Type type)
    {
        // For a structure with floats X and Y the delegate runs Check, assigns X and Y through
        // ReadFloat and returns the value. Check has to come first, since ReadFloat uses the
        // address it gives.
        var (host, state, index) = (Expression.Parameter(typeof(LuaHost)), Expression.Parameter(typeof(nint)), Expression.Parameter(typeof(int)));
        var (value, table) = (Expression.Variable(type), Expression.Variable(typeof(nint)));
        var body = Fields(type).Select(Expression (field) => Expression.Assign(Expression.Field(value, field), Read(field)));
        return Expression.Lambda(typeof(LuaReader<>).MakeGenericType(type), Expression.Block([value, table], [
            Expression.Assign(table, Expression.Call(typeof(LuaRecord), nameof(Check), [type], state, index)), .. body, value]), host, state, index).Compile();

        Expression Read(FieldInfo field)
        {
            // The name's number is fixed in the compiled code, so no text is looked up while
            // reading.
            var name = Expression.Constant(LuaHost.NameNumber(field.Name));
            return field.FieldType == typeof(float)
                ? Expression.Call(typeof(LuaRecord), nameof(ReadFloat), null, host, state, index, table, name)
                : Expression.Call(typeof(LuaRecord), nameof(ReadField), [field.FieldType], host, state, index, name);
        }
    }

    /// <summary>
    /// Tries to read the number straight from the table's memory; when that isn't possible or finds
    /// none, ReadField decides between default, conversion and error.
    /// </summary>
    private static float ReadFloat(LuaHost host, nint state, int index, nint table, int name) =>
        LuaFields.IsKnown && LuaFields.TryRead(table, host.AddressOf(name), out var value) ? (float)value : ReadField<float>(host, state, index, name);

    public static Delegate Writer(Type type)
    {
        // The delegate leaves one new table on top of the stack. Its size is given in advance, no
        // list part and one entry per field, so it needn't grow while being filled.
        var (host, state, value) = (Expression.Parameter(typeof(LuaHost)), Expression.Parameter(typeof(nint)), Expression.Parameter(type));
        var fields = Fields(type);
        var body = fields.Select(Expression (field) => Expression.Call(typeof(LuaRecord), nameof(WriteField), [field.FieldType],
            host, state, Expression.Constant(LuaHost.NameNumber(field.Name)), Expression.Field(value, field)));
        return Expression.Lambda(typeof(LuaWriter<>).MakeGenericType(type), Expression.Block([
            Expression.Call(typeof(LuaApi), nameof(LuaApi.NewTable), null, state, Expression.Constant(0), Expression.Constant(fields.Length)),
            .. body,
            Expression.Call(typeof(LuaRecord), nameof(Finish), null, host, state, Expression.Constant(type, typeof(Type)))]), host, state, value).Compile();
    }

    /// <returns>The table's address.</returns>
    private static nint Check<T>(nint state, int index)
    {
        if (LuaApi.Kind(state, index) != LuaKind.Table)
            throw LuaRead.Mismatch(state, index, typeof(T).Name);
        return LuaApi.ToPointer(state, index);
    }

    /// <summary>A missing field keeps its default: scripts may write <c>{x = 1}</c>.</summary>
    private static T? ReadField<T>(LuaHost host, nint state, int index, int name)
    {
        // A field may itself be a structure and read its own fields while this one's value is on
        // the stack, so each level reserves its slots.
        if (LuaApi.Reserve(state, 8) == 0)
            throw new LuaException("The table is nested too deeply");
        host.PushName(state, name);
        // RawGet puts the value in place of the name. The index has to count from the bottom: a
        // negative one would shift with the pushed name. Metatables aren't asked.
        var value = LuaApi.RawGet(state, index) == LuaKind.Nil ? default : LuaConverter<T>.Read(host, state, LuaApi.Top(state));
        LuaApi.Pop(state);
        return value;
    }

    private static void WriteField<T>(LuaHost host, nint state, int name, T value)
    {
        host.PushName(state, name);
        LuaConverter<T>.Push(host, state, value);
        // Name and value lie above the table, which puts it at -3. RawSet takes both off, so the
        // next field finds the table on top again.
        LuaApi.RawSet(state, -3);
    }

    private static void Finish(LuaHost host, nint state, Type type)
    {
        host.PushClass(state, type);
        // The class lies on top and the table below it at -2; setting the metatable pops the class
        // and leaves the table as the result.
        LuaApi.SetMetaTable(state, -2);
    }
}
