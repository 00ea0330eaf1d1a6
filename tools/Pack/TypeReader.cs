/*
 * Decodes signatures from compiled metadata into field types that carry a dotted name and, for
 * lists, an element. The metadata library's decoder calls the Get methods from the innermost type
 * outwards, so each one receives its parts already made. Names come from the NameOf overloads,
 * which recurse through enclosing types, and a type specification goes back through the decoder
 * with this object as its provider. Handles must belong to the reader given at construction,
 * because the one passed to the callbacks is ignored.
 */
using System.Collections.Immutable;
using System.Linq;
using System.Reflection.Metadata;

namespace Brimhold.Pack;

/// <summary>Turns the types that metadata names into <see cref="FieldType"/>s.</summary>
internal sealed class TypeReader(MetadataReader reader) : ISignatureTypeProvider<FieldType, object?>
{
    private const string ListName = "System.Collections.Generic.List`1";

    /// <summary>
    /// A generic type comes as a specification and gets the name of its open form, without
    /// arguments. Any other kind of handle fails at the last cast.
    /// </summary>
    public string NameOf(EntityHandle handle) => handle.Kind switch
    {
        HandleKind.TypeDefinition => NameOf((TypeDefinitionHandle)handle),
        HandleKind.TypeReference => NameOf((TypeReferenceHandle)handle),
        _ => reader.GetTypeSpecification((TypeSpecificationHandle)handle).DecodeSignature(this, null).Name,
    };

    /// <summary>
    /// Levels are joined by dots and not by the plus sign of reflection: C nested in A.B becomes
    /// A.B.C.
    /// </summary>
    public string NameOf(TypeDefinitionHandle handle)
    {
        var type = reader.GetTypeDefinition(handle);
        return type.GetDeclaringType() is { IsNil: false } outer
            ? $"{NameOf(outer)}.{reader.GetString(type.Name)}"
            : Join(type.Namespace, type.Name);
    }

    /// <summary>Nested classes state no name space; theirs is that of the outermost class.</summary>
    public string OuterNamespace(TypeDefinition type)
    {
        while (type.GetDeclaringType() is { IsNil: false } outer)
            type = reader.GetTypeDefinition(outer);
        return reader.GetString(type.Namespace);
    }

    public bool Has(CustomAttributeHandleCollection attributes, string name) => attributes.Any(a =>
    {
        // The constructor is a method definition if the attribute's class is in this same
        // assembly, and a member reference if it comes from another.
        var constructor = reader.GetCustomAttribute(a).Constructor;
        var type = constructor.Kind == HandleKind.MethodDefinition
            ? reader.GetMethodDefinition((MethodDefinitionHandle)constructor).GetDeclaringType()
            : reader.GetMemberReference((MemberReferenceHandle)constructor).Parent;
        return NameOf(type) == $"Brimhold.Engine.{name}";
    });

    /// <summary>
    /// The codes are spelled like the runtime's types, so Int32 gives System.Int32, which
    /// ValueChecker compares literally.
    /// </summary>
    public FieldType GetPrimitiveType(PrimitiveTypeCode code) => new($"System.{code}");

    public FieldType GetTypeFromDefinition(MetadataReader _, TypeDefinitionHandle handle, byte kind) => new(NameOf(handle));

    public FieldType GetTypeFromReference(MetadataReader _, TypeReferenceHandle handle, byte kind) => new(NameOf(handle));

    public FieldType GetTypeFromSpecification(MetadataReader _, object? context, TypeSpecificationHandle handle, byte kind) =>
        reader.GetTypeSpecification(handle).DecodeSignature(this, null);

    public FieldType GetSZArrayType(FieldType element) => new("[]", element);

    /// <summary>
    /// A list of Int32 becomes the same as an array of Int32. Other generic types lose their
    /// arguments and keep only the name.
    /// </summary>
    public FieldType GetGenericInstantiation(FieldType type, ImmutableArray<FieldType> arguments) =>
        type.Name == ListName ? new FieldType("[]", arguments[0]) : type;

    /// <summary>
    /// Unknown makes ValueChecker accept whatever value stands there.
    /// </summary>
    public FieldType GetGenericTypeParameter(object? context, int index) => FieldType.Unknown;

    public FieldType GetGenericMethodParameter(object? context, int index) => FieldType.Unknown;

    public FieldType GetModifiedType(FieldType modifier, FieldType type, bool required) => type;

    public FieldType GetPinnedType(FieldType element) => element;

    // None of these can be stored; their names only serve messages.
    public FieldType GetArrayType(FieldType element, ArrayShape shape) => new($"{element.Name}[,]");

    public FieldType GetByReferenceType(FieldType element) => new($"{element.Name}&");

    public FieldType GetPointerType(FieldType element) => new($"{element.Name}*");

    public FieldType GetFunctionPointerType(MethodSignature<FieldType> signature) => new("function");

    private string NameOf(TypeReferenceHandle handle)
    {
        var type = reader.GetTypeReference(handle);
        return type.ResolutionScope.Kind == HandleKind.TypeReference
            ? $"{NameOf((TypeReferenceHandle)type.ResolutionScope)}.{reader.GetString(type.Name)}"
            : Join(type.Namespace, type.Name);
    }

    /// <summary>
    /// A type without a name space must not get a leading dot.
    /// </summary>
    private string Join(StringHandle space, StringHandle name) =>
        space.IsNil ? reader.GetString(name) : $"{reader.GetString(space)}.{reader.GetString(name)}";
}
