namespace Velmoor.Services.Reports;

/// <summary>Writes down what went wrong, so that it can be mended.</summary>
public interface ICrashReporter
{
    /// <summary>Whether an exception that ends the process is written down as fatal.</summary>
    bool ReportsUncaught { get; set; }

    /// <summary>Goes with every later report, such as the variant of an experiment.</summary>
    void SetKey(string key, string value);

    /// <summary>Reports something that the game survived.</summary>
    void Record(Exception exception);
}
