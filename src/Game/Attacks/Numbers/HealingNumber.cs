using Velmoor.Engine.Text;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Attacks.Numbers;

/// <summary>The green number over somebody who is healed.</summary>
public sealed class HealingNumber : FloatingNumber
{
    private const float StartHeight = 85f; // canvas units, which clear the health bar
    private const float RiseSpeed = 70f; // canvas units a second

    protected override Vector2 Flight => Vector2.UnitY * (StartHeight + RiseSpeed * Age);

    public void Set(int amount)
    {
        Text.Text = Digits.Of(amount);
        Offset = new Vector3(0f, 2f, 0f);
    }

    [Template("HealingNumber")]
    private static void Build(SceneObject root) =>
        root.Add(new HealingNumber { Text = AddText(root, 52f), TextColor = Color.Hex(0x8CF06A), UiLayer = ScreenSpaceLayers.Numbers });
}
