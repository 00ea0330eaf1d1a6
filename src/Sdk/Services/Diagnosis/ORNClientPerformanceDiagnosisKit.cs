using System;
using Newtonsoft.Json.Linq;
using ORN.Bridge.Common;
using ORN.Modules.ClientPerformanceDiagnosis.Client;
using CPDApiCategory = ORN.Core.Components.Service.Refactor.Interceptor.CPDApiCategory;

namespace ORN.Modules.ClientPerformanceDiagnosis;

/// <summary>Prepares the diagnosis in the middle of the SDK's start, and takes what the SDK's other parts have measured.</summary>
public sealed class ORNClientPerformanceDiagnosisKit : IORNSubModule
{
    private const string TAG = "CPD.Interface";

    private static ORNClientPerformanceDiagnosis? prepared;

    private ORNClientPerformanceDiagnosisKit()
    {
    }

    public string Name => "com.orn.sub.cpd";
    public string[] Schemas { get; } = ["cpd"];

    public static void PrepareClientPerformanceDiagnosis(Action? prepareCallback)
    {
        prepared ??= new ORNClientPerformanceDiagnosis();
        ORNBridge.RegisterModuleBridgeImp(new ORNClientPerformanceDiagnosisKit());
        prepareCallback?.Invoke();
    }

    /// <returns>null while the SDK isn't running</returns>
    public static ORNClientPerformanceDiagnosis? GetPreparedClientPerformanceDiagnosis() => prepared;

    public object? ExecuteBridgeCommand(string uri, object? param, ORNBridgeCallback? callback)
    {
        Action<JObject>? take = uri switch
        {
            "cpd://sdkdiagnosis/send_metric" => TakeMetric,
            "cpd://launchdiagnosis/push_event" => TakeStep,
            _ => null,
        };
        if (take == null)
            return null;
        if (param is not JObject measured)
        {
            ORNBridgeLog.Error(TAG, "not a valid param");
            return null;
        }
        try
        {
            take(measured);
        }
        catch (Exception e)
        {
            ORNBridgeLog.Error(TAG, e.ToString());
            throw;
        }
        return null;
    }

    public bool Destroy()
    {
        prepared?.Destroy();
        prepared = null;
        return true;
    }

    private static void TakeMetric(JObject measured)
    {
        var metric = new CPDSceneMetric(Text(measured, "scene"), (CPDApiCategory)(int)Member(measured, "indicator_category"), Text(measured, "uri"), (long)Member(measured, "request_time"))
        {
            Code = Text(measured, "indicator_code"),
            Method = Text(measured, "method"),
            TraceId = (string?)measured["trace_id"] ?? "",
        };
        prepared?.SdkDiagnosis?.Send(metric);
    }

    private static void TakeStep(JObject measured)
    {
        var step = new CPDLaunchEvent(Text(measured, "name")) { Message = Text(measured, "message"), Result = (bool)Member(measured, "result") };
        prepared?.GameLaunchDiagnosis()?.Push(step);
    }

    private static string Text(JObject measured, string name) => (string?)Member(measured, name) ?? "";

    private static JToken Member(JObject measured, string name) => measured[name] ?? throw new FormatException($"There is no {name}");
}
