using System.Collections.Generic;
using System.Globalization;
using ORN.Base.Foundation.Scheduler;
using ORN.Core.Components.Service.Refactor;

namespace ORN.Modules.Storage.Internal;

/// <summary>Keeps files for some days.</summary>
public class StorageService() : StorageServiceBase(BaseErrorCodeAdaptor.Of("3601"))
{
    public override string StoragePath => "/storage/game_storage/push";
}

/// <summary>Keeps files of players for as long as they are wanted.</summary>
public class StorageProtractedService() : StorageServiceBase(BaseErrorCodeAdaptor.Of("3602"))
{
    public override string StoragePath => "/storage/game_storage/protracted/cdn/push";
}

public class UploadStorageTask(ITaskManager taskManager, StorageServiceBase service, ORNCDNUploaderListener listener)
    : UploadStorageTaskBase(taskManager, service, listener)
{
    protected override Dictionary<string, string?> CreateUploadPostParameters(UploadStorageTaskParams parameters)
    {
        var fields = base.CreateUploadPostParameters(parameters);
        if (parameters.DAY > 0)
            fields["day"] = parameters.DAY.ToString(CultureInfo.InvariantCulture);
        return fields;
    }

    protected override string GetFileErrorCode() => "360106";
}

public class UploadStorageProtractedTask(ITaskManager taskManager, StorageServiceBase service, ORNCDNUploaderListener listener)
    : UploadStorageTaskBase(taskManager, service, listener)
{
    protected override Dictionary<string, string?> CreateUploadPostParameters(UploadStorageTaskParams parameters)
    {
        var fields = base.CreateUploadPostParameters(parameters);
        fields["sso_token"] = parameters.Token;
        return fields;
    }

    protected override string GetFileErrorCode() => "360206";
}
