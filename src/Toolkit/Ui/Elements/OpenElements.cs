using Brimhold.Toolkit.Ui;

// The classes under which scripts and screens know some elements of the client. They add nothing.

namespace Brimhold.Toolkit.Ui
{
    public class OpenLocalizationText : LocalizationText;

    public class OpenUIDynamicImage : UIDynamicImage;

    public class OpenUIDynamicRawImage : UIDynamicRawImage;

    public class OpenCircleImage : CircleImage;

    public class UIStaticLabel : StaticLabel;
}

namespace Quarn.Modular.UI
{
    public class OpenMobileInputFieldListener : MobileInputFiledListener;
}
