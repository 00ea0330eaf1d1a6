using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Framework.Util;
using ORN.Base.Foundation.Platform;
using ORN.Base.Foundation.Scheduler;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Error;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Modules.Incident.VO;

namespace ORN.Modules.Incident.Internal;

/// <summary>Whether the program may read a file, which on a phone the system decides.</summary>
public interface IIncidentChecker
{
    bool CanReadFile(string filePath);
}

public static class IncidentChecker
{
    private static readonly IIncidentChecker? checker = ORNPlatformActivator.SelectInstance<IIncidentChecker>(
        new IncidentCheckerForAndroid(), new IncidentCheckerForEditor(), new IncidentCheckerForEditor(), new IncidentCheckerForEditor(), new IncidentCheckerForEditor());

    public static bool CanReadFile(string filePath) => checker?.CanReadFile(filePath) ?? false;
}

public sealed class IncidentCheckerForAndroid : IIncidentChecker
{
    public bool CanReadFile(string filePath)
    {
        using var native = new JavaClass("com.orn.wrapper.sdk.incident.ORNIncidentChecker");
        return native.CallStatic<bool>("canReadFile", filePath);
    }
}

public sealed class IncidentCheckerForEditor : IIncidentChecker
{
    public bool CanReadFile(string filePath) => true;
}

/// <summary>What is sent of a report.</summary>
/// <param name="LacksFile">A file was to go with it and couldn't be read.</param>
public sealed record SaveIncidentTaskResult(Dictionary<string, string?> PostParams, Dictionary<string, Dictionary<string, byte[]?>> BinaryData, bool LacksFile);

public sealed class IncidentService
{
    private static readonly BaseErrorCodeAdaptor codes = new("220101", "220103", "220103", "220103", "220104", "220104", "220105");

    public void Collect(ORNIncident incident, ORNSaveIncidentResultDelegate resultDelegate)
    {
        var canReadFile = !string.IsNullOrEmpty(incident.PostFile) && IncidentChecker.CanReadFile(incident.PostFile);
        new SaveIncidentTask(ComponentManager.EngineCmpt().TaskManager, canReadFile, report => Collect(report, resultDelegate)).Execute(incident);
    }

    private static void Collect(SaveIncidentTaskResult report, ORNSaveIncidentResultDelegate resultDelegate) =>
        ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.Incident).SetPath("/report_center/app_bug_collect/collect").SetMethod("POST")
            .SetBody(report.PostParams).SetMultiPartFormData(report.BinaryData).Build()
            .Request(response => Tell(response, report.LacksFile, resultDelegate));

    /// <summary>A log that hasn't arrived is to be sent again, even if the report has.</summary>
    private static void Tell(LinkResponse response, bool lacksFile, ORNSaveIncidentResultDelegate resultDelegate) =>
        new LinkResponseListener(response, codes).Callback(
            () => resultDelegate(ORNError.NoneError(), new ORNSaveIncidentResult(!lacksFile)),
            error => resultDelegate(error, new ORNSaveIncidentResult(false, error.GetCode() == codes.RemoteServiceBusinessError ? error.GetBaseErrorCode() : error.GetCode())),
            null);
}

/// <summary>Signs a report and reads its file, away from the main thread.</summary>
public sealed class SaveIncidentTask(ITaskManager taskManager, bool canReadFile, Action<SaveIncidentTaskResult> ready) : AsyncTask<ORNIncident, SaveIncidentTaskResult>(taskManager)
{
    private const string TAG = "SaveIncidentTask";

    protected override SaveIncidentTaskResult DoInBackground(ORNIncident incident)
    {
        var fields = new Dictionary<string, string?> { ["gid"] = incident.GameId, ["device_id"] = incident.DeviceId, ["device_mode"] = incident.DeviceMode };
        Add("user_id", incident.UserId);
        fields["device_platform"] = "0";
        Add("game_version", incident.GameVersion);
        Add("summary", incident.Summary);
        Add("svn_version", incident.VCSVersion);
        Add("param_1", incident.GetExtraFields1());
        fields["sign"] = new HTTPParamsSignWithHmacMD5Helper(ClientSettings.Get("SDK_INCIDENT_KEY")).SignByOrderAsc(fields, false);
        var files = new Dictionary<string, Dictionary<string, byte[]?>>();
        var isWhole = string.IsNullOrEmpty(incident.PostFile) || (canReadFile && TryRead(incident.PostFile, files));
        return new SaveIncidentTaskResult(fields, files, !isWhole);

        void Add(string name, string? value)
        {
            if (!string.IsNullOrEmpty(value))
                fields[name] = value;
        }
    }

    protected override void OnPostExecute(SaveIncidentTaskResult result) => ready(result);

    private static bool TryRead(string path, Dictionary<string, Dictionary<string, byte[]?>> files)
    {
        try
        {
            files["post_file"] = new() { [Path.GetFileName(path)] = File.ReadAllBytes(path) };
            return true;
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, $"{path} can't be read", e);
            return false;
        }
    }
}
