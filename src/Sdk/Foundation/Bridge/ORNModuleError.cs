namespace ORN.Bridge.Error;

/// <summary>What a module tells of its success or failure across the bridge; the base error is the cause one level down.</summary>
public class ORNModuleError
{
    private const string NoError = "0";

    private static readonly ORNModuleError noneError = new();

    private ORNModuleError? baseError;

    public string Code { get; private init; } = NoError;
    public string? Message { get; private init; }

    public static ORNModuleError Error(string? code, string? message = null, ORNModuleError? baseError = null) =>
        new() { Code = code ?? NoError, Message = message, baseError = baseError };

    /// <summary>The one value that all successes share. It can't be changed.</summary>
    public static ORNModuleError NoneError() => noneError;

    public bool IsSuccess() => Code == NoError;

    public ORNModuleError SetBaseError(ORNModuleError? error)
    {
        if (this != noneError)
            baseError = error;
        return this;
    }

    /// <summary>Never null: an error without a cause gets a "0" as its cause and keeps it.</summary>
    public ORNModuleError GetBaseError()
    {
        if (baseError != null)
            return baseError;
        var none = new ORNModuleError();
        if (this != noneError)
            baseError = none;
        return none;
    }

    public string GetReadableUniqueCode() => baseError is { Code.Length: > 0 } ? $"{Code}-{baseError.Code}" : Code;
}
