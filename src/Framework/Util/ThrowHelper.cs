/*
 * Turns enum members that name a fault and an argument into a single error line for the engine's
 * log. Each reporting method writes its own name after "~~~~", then whatever details it was given,
 * as text from the two name methods.
 */
using Brimhold.Engine;

namespace Quarn.Runtime.Util;

/// <summary>The argument at fault in a collection's report.</summary>
public enum ExceptionArgument
{
    index,
    count,
    capacity,
    match,
    collection,
    startIndex,
    value,
    obj,
    array,
    node,
}

/// <summary>The kind of fault in a collection's report.</summary>
public enum ExceptionResource
{
    Argument_InvalidOffLen,
    ArgumentOutOfRange_NeedNonNegNum,
    ArgumentOutOfRange_Index,
    ArgumentOutOfRange_Count,
    ArgumentOutOfRange_SmallCapacity,
    ArgumentOutOfRange_ListInsert,
    InvalidOperation_EnumOpCantHappen,
    ExternalLinkedListNode,
    LinkedListNodeIsAttached,
    LinkedListEmpty,
}

/// <summary>Reports misuse of the framework's collections on the console. Nothing is thrown: the caller goes on.</summary>
public static class ThrowHelper
{
    public static void ThrowArgumentOutOfRangeException() => EngineLog.Error("~~~~ThrowArgumentOutOfRangeException");

    /// <summary>
    /// The argument comes first, then the kind of fault: index with ArgumentOutOfRange_Index ends
    /// the line in ":index,ArgumentOutOfRange_Index". Since control comes back here, a caller that
    /// must not touch its data afterwards has to return by itself.
    /// </summary>
    public static void ThrowArgumentOutOfRangeException(ExceptionArgument argument, ExceptionResource resource) =>
        EngineLog.Error($"~~~~ThrowArgumentOutOfRangeException:{GetArgumentName(argument)},{GetResourceName(resource)}");

    public static void ThrowArgumentException(ExceptionResource resource) =>
        EngineLog.Error($"~~~~ThrowArgumentException:{GetResourceName(resource)}");

    public static void ThrowArgumentNullException(ExceptionArgument argument) =>
        EngineLog.Error($"~~~~ThrowArgumentNullException:{GetArgumentName(argument)}");

    public static void ThrowInvalidOperationException(ExceptionResource resource) =>
        EngineLog.Error($"~~~~ThrowInvalidOperationException:{GetResourceName(resource)}");

    /// <summary>
    /// The member's identifier is the logged text, so renaming a member changes the report; a value
    /// without a member gives its number.
    /// </summary>
    public static string GetArgumentName(ExceptionArgument argument) => argument.ToString();

    public static string GetResourceName(ExceptionResource resource) => resource.ToString();
}
