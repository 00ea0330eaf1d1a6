using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Reflection;
using System.Reflection.Emit;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using Brimhold.Game.Startup;
using Xunit;

namespace Brimhold.Game.Tests;

/// <summary>A low folder of the game never names a high one, and namespaces follow folders. docs/architecture.md tells why.</summary>
public sealed class FolderOrderTests
{
    private static readonly string[] fromLowToHigh =
        ["Gestures", "HexMap", "WorldMap", "Troops", "Battle", "Dungeon", "Cutscene", "City", "Guide", "Startup", "ScriptApi", "Samples"];

    private static readonly Dictionary<int, OpCode> codes =
        typeof(OpCodes).GetFields().Select(field => (OpCode)field.GetValue(null)!).ToDictionary(code => code.Value & 0xFFFF);

    [Fact]
    public void NoFolderNamesOneAboveIt()
    {
        var assembly = typeof(GameMain).Assembly;
        var folders = FoldersOf(assembly);
        Assert.Empty(folders.Values.Except(fromLowToHigh).Distinct());
        var upwards = new SortedSet<string>();
        foreach (var (type, folder) in folders)
        {
            foreach (var named in NamedIn(type))
            {
                if (folders.TryGetValue(named, out var other) && Array.IndexOf(fromLowToHigh, other) > Array.IndexOf(fromLowToHigh, folder))
                    upwards.Add($"{folder}/{Outermost(type).Name} names {other}/{named.Name}");
            }
        }
        Assert.Empty(upwards);
    }

    /// <summary>Engine has one namespace for all its folders; others than Brimhold's are names by which content and scripts know their classes.</summary>
    [Fact]
    public void ANamespaceTellsTheFolder()
    {
        var wrong = new List<string>();
        foreach (var file in new[] { "src", "tests" }.SelectMany(part => Directory.EnumerateFiles($"{Checkout.Root}/{part}", "*.cs", SearchOption.AllDirectories)))
        {
            var place = Path.GetRelativePath(Checkout.Root, file).Split(Path.DirectorySeparatorChar)[1..];
            if (place[0] == "Support" || place[^1] == "GameStage.cs") // which is a part of the stage there
                place[0] = "Engine.Tests";
            var told = $"Brimhold.{place[0]}" + (place.Length > 2 && !place[0].StartsWith("Engine", StringComparison.Ordinal) ? $".{place[1]}" : "");
            wrong.AddRange(File.ReadLines(file).Where(line => line.StartsWith("namespace Brimhold", StringComparison.Ordinal)
                && !$"{line["namespace ".Length..].TrimEnd(';')}.".StartsWith($"{told}.", StringComparison.Ordinal)).Select(line => $"{file}: {line}"));
        }
        Assert.Empty(wrong);
    }

    /// <summary>By the files in which their methods stand, so types without code aren't there.</summary>
    private static Dictionary<Type, string> FoldersOf(Assembly assembly)
    {
        using var symbols = MetadataReaderProvider.FromPortablePdbStream(File.OpenRead(Path.ChangeExtension(assembly.Location, "pdb")));
        var reader = symbols.GetMetadataReader();
        var folders = new Dictionary<Type, string>();
        foreach (var handle in reader.MethodDebugInformation)
        {
            var document = reader.GetMethodDebugInformation(handle).Document;
            if (document.IsNil)
                continue;
            var file = reader.GetString(reader.GetDocument(document).Name).Replace('\\', '/').Split("/src/Game/");
            if (file is [_, var place] && place.Split('/') is [var folder, _, ..]
                && assembly.ManifestModule.ResolveMethod(MetadataTokens.GetToken(handle.ToDefinitionHandle()))?.DeclaringType is { } type)
                folders[Outermost(type)] = folder;
        }
        return folders;
    }

    private static IEnumerable<Type> NamedIn(Type type)
    {
        const BindingFlags all = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var methods = type.GetMethods(all).Cast<MethodBase>().Concat(type.GetConstructors(all));
        return type.GetInterfaces().Append(type.BaseType).OfType<Type>()
            .Concat(type.GetFields(all).Select(field => field.FieldType))
            .Concat(methods.SelectMany(NamedIn))
            .SelectMany(WithArguments)
            .Concat(type.GetNestedTypes(all).SelectMany(NamedIn));
    }

    private static IEnumerable<Type> NamedIn(MethodBase method)
    {
        foreach (var parameter in method.GetParameters())
            yield return parameter.ParameterType;
        if (method is MethodInfo { ReturnType: var returned })
            yield return returned;
        var bytes = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        for (var i = 0; i < bytes.Length;)
        {
            var code = codes[bytes[i] == 0xFE ? 0xFE00 | bytes[++i] : bytes[i]];
            i++;
            if (code.OperandType is OperandType.InlineMethod or OperandType.InlineField or OperandType.InlineType or OperandType.InlineTok)
            {
                var types = method.DeclaringType!.IsGenericType ? method.DeclaringType.GetGenericArguments() : null;
                var member = method.Module.ResolveMember(BitConverter.ToInt32(bytes, i), types, method.IsGenericMethod ? method.GetGenericArguments() : null);
                if ((member as Type ?? member?.DeclaringType) is { } named)
                    yield return named;
                if (member is MethodInfo { IsGenericMethod: true } generic)
                {
                    foreach (var argument in generic.GetGenericArguments())
                        yield return argument;
                }
            }
            i += code.OperandType switch
            {
                OperandType.InlineNone => 0,
                OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                OperandType.InlineVar => 2,
                OperandType.InlineI8 or OperandType.InlineR => 8,
                OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(bytes, i),
                _ => 4,
            };
        }
    }

    /// <summary>A list of fighters names fighters, too.</summary>
    private static IEnumerable<Type> WithArguments(Type type)
    {
        while (type.HasElementType)
            type = type.GetElementType()!;
        return type.GetGenericArguments().SelectMany(WithArguments).Append(Outermost(type));
    }

    private static Type Outermost(Type type)
    {
        while (type.HasElementType)
            type = type.GetElementType()!;
        while (type.DeclaringType is { } outer)
            type = outer;
        return type.IsGenericType ? type.GetGenericTypeDefinition() : type;
    }
}
