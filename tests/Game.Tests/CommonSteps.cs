using Velmoor.Engine.Input;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Startup;
using Velmoor.Game.Ui;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests;

/// <summary>What tests of every system do and look at. The project file imports it everywhere.</summary>
internal static class CommonSteps
{
    /// <summary>The way to the database, which a test can slow down or cut.</summary>
    public static Faults Line => HostedServices.Host.Faults;

    /// <summary>The newest message on the screen; empty without one.</summary>
    public static string Toast => Scene.FindAll<HintMessage>().LastOrDefault()?.Message ?? "";

    public static void Own(CurrencyType currency, long amount) =>
        CurrencySaveData.GetCurrencySave(currency).ChangeAmount(amount - Wallet.Amount(currency));

    /// <summary>Plays in long frames, which is quick.</summary>
    public static void Pass(this GameHost game, int seconds)
    {
        for (var i = 0; i < seconds * 2; i++)
            game.Step(0.5f);
    }

    public static void Push(this GameHost game, Key key)
    {
        Controls.Press(key);
        game.Step();
        Controls.Release(key);
        game.Step();
    }

    /// <summary>Taps whatever lies at a pixel of the window.</summary>
    public static void TapAt(this GameHost game, Vector2 point)
    {
        Controls.Touch(point);
        game.Step();
        Controls.Lift();
        game.Step();
    }
}
