using Brimhold.Engine;

namespace OpenScripts.GameApp.UIComponent.UIInputField;

/// <summary>Lets only letters and digits into the text field on its object, for names.</summary>
public class NameInputField : Behaviour
{
    protected override void Start() => GetComponent<InputField>()?.Validation += (_, _, character) => onValidateInput(character);

    /// <returns>0 for what is to be dropped</returns>
    private static char onValidateInput(char ch) => char.IsLetter(ch) || char.IsAsciiDigit(ch) ? ch : '\0';
}
