using Brimhold.Sdk.Services;

namespace Brimhold.Sdk.Panels;

public interface ORNAppRating;

public class ORNAppRatingImpl : FutureModule, ORNAppRating;

public interface ORNAppRatingUI;

public class ORNAppRatingUIImpl : FutureModule, ORNAppRatingUI;

public abstract class ORNRequestPermissionUIDelegate;

public interface ORNPlatformTools;

public class ORNPlatformToolsImpl : FutureModule, ORNPlatformTools
{
    public void SetDelegate(ORNRequestPermissionUIDelegate? uiDelegate)
    {
    }
}
